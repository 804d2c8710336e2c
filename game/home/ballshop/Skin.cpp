#include "game/home/ballshop/Skin.h"

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/Objects.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/UtilsPlayerPrefs.h"
#include "game/home/ballshop/CasualUIManager.h"
#include "game/home/ballshop/SkinManager.h"
#include "game/home/ballshop/SkinParent.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/ball/mc.h"
#include "game/run/ballskins/ChallengeManager.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/save/sections/SkinsData.h"

namespace game {

void Skin::Init(SkinData& skin) {
  CurrentSkinData = &skin;
  const auto* const feat = dynamic_cast<const AchievementSkinData*>(&skin);
  if (feat && !skin.isUnlocked && ChallengeManager::isChallengeDone(feat->achievementId)) skin.Unlock();
  CheckSkinStatus();
}

void Skin::SetScriptableValues() {
  SkinData& skin = *CurrentSkinData;
  skin.isSelected = Preferences::GetInt(PlayerPrefsKeys::SKIN_SELECTED) == skin.m_ID;
  skin.isUnlocked = UtilsPlayerPrefs::GetBool(SkinsData::UnlockedKey(skin.m_ID));
  skin.hasBeenSelectedSinceUnlock = UtilsPlayerPrefs::GetBool(SkinsData::SelectedUnlockedKey(skin.m_ID));
}

void Skin::CheckSkinStatus() {
  if (!CurrentSkinData) return;
  const SkinData& skin = *CurrentSkinData;
  if (skinSprite) skinSprite->SetSprite(skin.skinSprite);
  if (const Ref<SkinManager> skins = Expected<SkinManager>()) {
    const SkinRarityUIComponentsBySkinType look = skins->GetSkinRarityUIComponentsBySkinType(skin.m_SkinType);
    if (backGroundSprite) backGroundSprite->SetSprite(look.BackgroundSprite);
    for (const Ref<Picture>& picture : selectionSprites) {
      picture->SetTint(look.SelectionColor);
    }
  }
  Show(backGround, skin.isUnlocked);
  Show(locked, !skin.isUnlocked);
  Show(selectionSpriteCasualUi, skin.isSelected);
  Show(selectionOnUnlock, skin.isUnlocked && !skin.hasBeenSelectedSinceUnlock);
}

// ---- choosing ----

void Skin::SelectSkin() {
  if (!CurrentSkinData) return;  // an empty cell
  SkinData& skin = *CurrentSkinData;
  if (skin.isSelected) return;
  const Ref<SkinParent> page = FindAbove<SkinParent>();
  if (!skin.isUnlocked) onLockedClick.Raise();
  if (page && skin.m_SkinType == ESkinType::ACHIEVEMENT) page->UpdateBuyInfos(skin);
  const Ref<SkinManager> skins = SkinManager::Instance();
  const Ref<SkinDatabase> database = SkinDatabase::Instance();
  if (!skin.isUnlocked || !skins || !database) return;
  database->Choose(skin);
  skins->ChangeSkinSelection(*this);
  CheckSkinStatus();
  skins->SetCurrentSkinBetterSkin();
  if (const Ref<CasualUIManager> shop = Expected<CasualUIManager>()) shop->RefreshSkinShopCurrentTabNotification();
  if (const Ref<mc> ball = Expected<mc>()) ball->RemoveDecals();
  skins->skinAutoSelected = false;
}

void Skin::RemoveSelection() {
  CurrentSkinData->isSelected = false;
  CheckSkinStatus();
}

// ---- unlocking ----

void Skin::ChangeLotteryActivation(bool on) { Show(selectionSpriteObject, on); }

void Skin::KeepPrize() {
  CurrentSkinData->isUnlocked = true;  // excludes it from further draws
  Preferences::Set(SkinsData::UnlockedKey(CurrentSkinData->m_ID), 1);
  Preferences::Set(SkinsData::SelectedUnlockedKey(CurrentSkinData->m_ID), 0);
  TrackUnlock(*CurrentSkinData);
}

void Skin::UnlockSkin() {
  HapticController::Play(HapticPreset::Medium, HapticPreset::Light);
  CurrentSkinData->Unlock();
  CheckSkinStatus();
  if (const Ref<SkinManager> skins = Expected<SkinManager>()) skins->skinAutoSelected = true;
}

void Skin::TrackUnlock(const SkinData& skin) {
  sdk::Properties values = {
      {"SkinID", skin.m_ID}, {"SkinName", skin.m_SkinName}, {"SkinType", NameOf(skin.m_SkinType)}};
  if (const auto shop = Expected<CasualUIManager>()) values["ActionFrom"] = NameOf(shop->LastActionFrom);
  VortelAnalyticsManager::Track("SkinUnlocked", values);
}

void Skin::LaunchUnlockSkinAnimation() {
  unlockSequence_.Finish();
  const Ref<Transform> place = Place().Parent();  // moved to the front: the ball grows over its neighbours
  const Ref<Transform> page = place ? place->Parent() : nullptr;
  if (page) place->SetChildIndex(static_cast<int>(page->Children().size()) - 1);
  Sequence steps;
  steps.Then(Place().ScaleTo(1.3f, 0.3f).Ease(Ease::InQuad));
  steps.Then(Place().ScaleTo(1, 0.3f).Ease(Ease::OutQuad));
  steps.Call([this] {
    UnlockSkin();
    SelectSkin();
    if (const Ref<SkinManager> skins = Expected<SkinManager>()) skins->skinAutoSelected = true;
    const Ref<CasualUIManager> shop = CasualUIManager::Instance();
    if (shop) shop->ReActivateSkinShopCurrentButton(CurrentSkinData->m_SkinType);
    ChangeLotteryActivation(false);
  });
  unlockSequence_ = steps.Play(this);
}

}  // namespace game
