#include "game/run/ballskins/BallDresser.h"

#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/config/SkinConfigs.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/run/ball/mc.h"
#include "game/run/ballskins/ChallengeManager.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/ballskins/SkinVisual.h"
#include "game/run/tower/ThemeManager.h"
#include "game/run/tower/colorSchemen.h"

namespace game {
static constexpr const char* startingKey = PlayerPrefsKeys::SKIN_STARTING;
static constexpr const char* formerFeatsKey = Constants::ABTests::Skin::c_NEW_SKIN_FIRST_SELECTION;

// ---- start ----

void BallDresser::OnCreated() {
  if (!Preferences::Has(startingKey)) {
    if (Preferences::Has(formerFeatsKey)) {  // the player began before there were starting skins
      Preferences::Set(startingKey, 0);
    } else {
      isFirstLaunch_ = true;
    }
  }
  if (!Preferences::Has(formerFeatsKey)) UnlockFormerFeats();
}

void BallDresser::UnlockFormerFeats() {
  constexpr int lastOfThem = 11;
  const Ref<SkinDatabase> skins = Expected<SkinDatabase>();
  if (!skins) return;
  for (SkinData* skin : skins->GetSkinDatasByIDClamp(lastOfThem)) {
    if (ChallengeManager::isChallengeDone(skin->m_ID)) skin->Unlock();
  }
  Preferences::Set(formerFeatsKey, 1);
}

void BallDresser::OnStart() {
  const Ref<SkinDatabase> skins = Expected<SkinDatabase>();
  if (!skins) return;
  skins->Skins();
  if (std::exchange(isFirstLaunch_, false)) ChooseStartingSkin();
  SetBetterSkin(SkinDatabase::WornId());
  const SkinData* const worn = GetSkinData();  // may be chosen on another device
  if (worn && (worn->m_ID != 0 || Preferences::Has(PlayerPrefsKeys::VORTEL_SKIN_CURRENT))) {
    Preferences::Set(PlayerPrefsKeys::VORTEL_SKIN_CURRENT, worn->m_SkinName);
  }
  for (SkinData* skin : skins->GetLockedSkinDataByType(ESkinType::ACHIEVEMENT)) {
    const auto* const feat = dynamic_cast<const AchievementSkinData*>(skin);
    if (feat && ChallengeManager::isChallengeDone(feat->achievementId)) skin->Unlock();
  }
  if (const Ref<ThemeManager> themes = Expected<ThemeManager>()) themes->RebindPlayerSkin();
}

void BallDresser::ChooseStartingSkin() {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  const int wanted = RemoteConfigsLoader::IsInitialized() ? Config<VTL_SkinConfig>().startingSkinId : -1;
  SkinData* const skin = skins->GetSkinDataByID(wanted);
  Preferences::Set(startingKey, skin ? wanted : 0);
  if (!skin) return;
  skin->Unlock();
  skins->Choose(*skin);
}

// ---- ball ----

const SkinData* BallDresser::GetSkinData() const {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  return skins ? skins->GetSkinDataByID(currentSkin) : nullptr;
}

void BallDresser::DressBall(const Template& skin, const Pose& localPose) {
  currentMeshSkin = skin.Copy(skinMeshRoot, localPose);
  const Ref<mc> ball = mc::Instance();
  const Ref<SkinVisual> visual = currentMeshSkin->Get<SkinVisual>();
  if (ball && visual) visual->SetGameMaterial(ball->GetMCMaterial());
}

void BallDresser::SetBetterSkin(int id) {
  ClearThemeSkin();
  const Ref<SkinDatabase> skins = Expected<SkinDatabase>();
  if (!skins) return;
  // The chosen ball stays stored: a later release on another device may have it.
  const SkinData* const found = skins->GetSkinDataByID(id);
  const SkinData* const skin = found ? found : skins->GetSkinData(0);
  if (!skin) return;
  if (currentMeshSkin) currentMeshSkin->Destroy();
  constexpr float scale = 1.0f / 6;
  const Template& body = skin->meshSkinData.meshSkinPrefab;
  if (body && skinMeshRoot) DressBall(body, {.scale = {scale, scale, scale}});
  currentSkin = skin->m_ID;
  OnMCSkinChanged.Raise(skin);
}

bool BallDresser::ApplyThemeSkin(const Template& skin) {
  if (!skin || !skinMeshRoot || !currentMeshSkin) return false;
  if (skin != themeSkinPrefab_ || !selectedMeshSkin_) {
    ClearThemeSkin();
    selectedMeshSkin_ = currentMeshSkin;
    selectedMeshSkin_->SetActive(false);
    const Transform& chosen = selectedMeshSkin_->Place();
    DressBall(skin, {chosen.LocalPosition(), chosen.LocalRotation(), chosen.Scale() * 1.5f});
    themeSkinPrefab_ = skin;
  }
  OnMCSkinChanged.Raise(nullptr);
  return true;
}

void BallDresser::ClearThemeSkin() {
  if (!selectedMeshSkin_) return;
  if (currentMeshSkin) currentMeshSkin->Destroy();
  currentMeshSkin = std::exchange(selectedMeshSkin_, nullptr);
  currentMeshSkin->SetActive(true);
  themeSkinPrefab_ = {};
  OnMCSkinChanged.Raise(GetSkinData());
}

}  // namespace game
