#include "game/meta/rewards/skins/Skin.h"

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Picture.h"
#include "game/flow/VortelAnalyticsManager.h"
#include "game/kits/HapticController.h"
#include "game/kits/UtilsPlayerPrefs.h"
#include "game/meta/rewards/skins/CasualUIManager.h"
#include "game/meta/rewards/skins/ChallengeManager.h"
#include "game/meta/rewards/skins/SkinManager.h"
#include "game/meta/rewards/skins/SkinParent.h"
#include "game/save/SkinsData.h"
#include "game/tower/ball/mc.h"

namespace game {

void Skin::Init(SkinData& skin) {
  CurrentSkinData = &skin;
  const auto* const feat = dynamic_cast<const AchievementSkinData*>(&skin);
  if (feat && !skin.m_IsUnlocked && ChallengeManager::isChallengeDone(feat->m_AchievementID)) skin.Unlock();
  if (m_SkinSprite) m_SkinSprite->SetSprite(skin.m_SkinSprite);
  CheckSkinStatus();
}

void Skin::SetScriptableValues() {
  SkinData& skin = *CurrentSkinData;
  skin.m_IsSelected = Preferences::GetInt("SkinSelected") == skin.m_ID;
  skin.m_IsUnlocked = UtilsPlayerPrefs::GetBool(SkinsData::UnlockedKey(skin.m_ID));
  skin.m_HasBeenSelectedSinceUnlock = UtilsPlayerPrefs::GetBool(SkinsData::SelectedUnlockedKey(skin.m_ID));
}

static void Show(const Ref<GameObject>& part, bool shown) {
  if (part) part->SetActive(shown);
}

void Skin::CheckSkinStatus() {
  const SkinData& skin = *CurrentSkinData;
  Show(m_BackGround, skin.m_IsUnlocked);
  Show(m_Locked, !skin.m_IsUnlocked);
  Show(m_SelectionSpriteCasualUI, skin.m_IsSelected);
  Show(m_SelectionOnUnlock, skin.m_IsUnlocked && !skin.m_HasBeenSelectedSinceUnlock);
}

// ---- choosing ----

void Skin::SelectSkin() {
  SkinData& skin = *CurrentSkinData;
  if (skin.m_IsSelected) return;
  const Ref<SkinParent> page = FindAbove<SkinParent>();
  if (!skin.m_IsUnlocked) onLockedClick.Raise();
  if (page && skin.m_SkinType == ESkinType::ACHIEVEMENT) page->UpdateBuyInfos(skin);
  const Ref<SkinManager> skins = SkinManager::Instance();
  if (!skin.m_IsUnlocked || !skins) return;
  skin.m_IsSelected = skin.m_HasBeenSelectedSinceUnlock = true;
  Preferences::Set("SkinSelected", skin.m_ID);
  skin.SetScriptablePlayerPrefs();
  skins->ChangeSkinSelection(*this);
  CheckSkinStatus();
  skins->SetCurrentSkinBetterSkin();
  if (const Ref<CasualUIManager> shop = CasualUIManager::Instance()) shop->RefreshSkinShopCurrentTabNotification();
  if (const Ref<mc> ball = mc::Instance()) ball->RemoveDecals();
  skins->skinAutoSelected = false;
}

void Skin::RemoveSelection() {
  CurrentSkinData->m_IsSelected = false;
  CheckSkinStatus();
}

// ---- winning ----

void Skin::ChangeLotteryActivation(bool on) { Show(m_SelectionSpriteObject, on); }

void Skin::KeepPrize() {
  Preferences::Set(SkinsData::UnlockedKey(CurrentSkinData->m_ID), 1);
  Preferences::Set(SkinsData::SelectedUnlockedKey(CurrentSkinData->m_ID), 0);
}

void Skin::UnlockSkin() {
  HapticController::Play(HapticPreset::Medium, HapticPreset::Light);
  SkinData& skin = *CurrentSkinData;
  skin.Unlock();
  CheckSkinStatus();
  const Ref<CasualUIManager> shop = CasualUIManager::Instance();
  if (const Ref<VortelAnalyticsManager> analytics = VortelAnalyticsManager::Instance()) {
    analytics->AddNewEvent("SkinID", std::to_string(skin.m_ID));
    analytics->AddNewEvent("SkinName", skin.m_SkinName);
    analytics->AddNewEvent("SkinType", NameOf(skin.m_SkinType));
    if (shop) analytics->AddNewEvent("ActionFrom", NameOf(shop->LastActionFrom));
    analytics->SendCustomEvent("SkinUnlocked");
  }
  if (const Ref<SkinManager> skins = SkinManager::Instance()) skins->skinAutoSelected = true;
}

void Skin::LaunchUnlockSkinAnimation() {
  m_UnlockSequence.Finish();
  Sequence steps;
  steps.Then(Place().ScaleTo(1.3f, 0.3f).Ease(Ease::InQuad));
  steps.Then(Place().ScaleTo(1, 0.3f).Ease(Ease::OutQuad));
  steps.Call([this] {
    UnlockSkin();
    SelectSkin();
    const Ref<CasualUIManager> shop = CasualUIManager::Instance();
    if (shop) shop->ReActivateSkinShopCurrentButton(CurrentSkinData->m_SkinType);
    ChangeLotteryActivation(false);
  });
  m_UnlockSequence = steps.Play(this);
}

}  // namespace game
