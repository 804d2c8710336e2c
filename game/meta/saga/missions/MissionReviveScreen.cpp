#include "game/meta/saga/missions/MissionReviveScreen.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/ui/Slider.h"
#include "game/config/MissionConfigs.h"
#include "game/flow/GameManager.h"
#include "game/flow/MainCamera.h"
#include "game/meta/saga/missions/Mission.h"
#include "game/meta/saga/missions/MissionLevelScreenManager.h"
#include "game/meta/saga/missions/MissionsManager.h"
#include "game/run/BoostersManager.h"
#include "game/run/ReviveManager.h"
#include "game/services/VortelAdsManager.h"
#include "game/tower/ball/mc.h"
#include "game/ui/kits/Parts.h"
#include "game/ui/popups/PopupView.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
constexpr const char* placement = "MissionReviveFromCustomReviveUI";

void MissionReviveScreen::OnCreated() {
  WhenClicked(reviveButton, *this, &MissionReviveScreen::ReviveRV);
  WhenClicked(continueButton, *this, &MissionReviveScreen::ContinueClicked);
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(
      this, [this](bool isLoaded) { SetInteractable(reviveButton, isLoaded && !isLeaving_); });
}

void MissionReviveScreen::OpenReviveScreen(const Mission& mission, int collected, int objective) {
  showing_.Next();
  isLeaving_ = false;
  ShowCorrespondingBoosterIcon(mission.rewardType);
  if (progress) progress->SetValue(static_cast<float>(collected) / static_cast<float>(std::max(objective, 1)));
  SetText(currentPickupsQuantityText, Format("{} <sprite name=\"icons/gem-stone!\">", collected));
  LetLeave(true);
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (!reviveButton) return;
  reviveButton->SetInteractable(ads && ads->IsVideoReady());
  if (reviveButton->IsInteractable()) sdk::MorvikTevla::OnRewardedVideoButtonShown(placement);
}

void MissionReviveScreen::ShowCorrespondingBoosterIcon(MissionRewardType type) {
  SetSprite(reward, BoostersManager::PictureOf(BoostersManager::BoosterFor(type)));
}

// Enables or disables the ways out. Call with false while a video or an advert is pending.
void MissionReviveScreen::LetLeave(bool may) {
  for (const Ref<Button>& way : {continueButton, leaveButton}) SetInteractable(way, may);
}

// ---- restart ----

void MissionReviveScreen::ContinueClicked() {
  LetLeave(false);
  isLeaving_ = true;
  SetInteractable(reviveButton, false);
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (!Config<KWZMissionConfig>().OnFailFS || !ads || !sdk::MorvikTevla::IsInterstitialAvailable()) {
    return ContinueAction();
  }
  ads->ShowInterstitial(showing_.Only([this] { ContinueAction(); }), "FSMissionFail");
}

void MissionReviveScreen::ContinueAction() {
  if (!IsAwake()) return;
  if (const Ref<MissionsManager> missions = MissionsManager::Instance()) missions->PlayAgain();
  if (const Ref<GameManager> game = GameManager::Instance()) game->ReloadScene();
}

// ---- revive ----

void MissionReviveScreen::ReviveRV() {
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (!ads || !ads->IsVideoReady()) return;
  LetLeave(false);
  ads->ShowVideo(showing_.Only([this](bool success) { RevivedByRV(success); }), placement);
}

void MissionReviveScreen::RevivedByRV(bool success) {
  LetLeave(true);
  const Ref<GameManager> game = GameManager::Instance();
  const Ref<mc> ball = mc::Instance();
  if (!success || !ball || !game || !game->HasActiveAttempt()) return;
  if (const auto mission = MissionLevelScreenManager::Instance()) mission->MissionReviveDone = true;
  ball->Revive();
  if (MainCamera::Instance()) MainCamera::Instance()->OnReviveCallback();
  if (const Ref<ReviveManager> revives = ReviveManager::Instance()) revives->ManualRVButtonHide();
  CloseReviveScreen();
}

void MissionReviveScreen::CloseReviveScreen() {
  if (const Ref<PopupView> popup = FindAbove<PopupView>()) return popup->RequestClose();
  Object().SetActive(false);
}

}  // namespace game
