#include "game/run/missions/MissionReviveScreen.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/ui/Slider.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/popups/PopupView.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/ball/mc.h"
#include "game/run/boosters/BoostersManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/lives/ReviveManager.h"
#include "game/run/missions/Mission.h"
#include "game/run/missions/MissionLevelScreenManager.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/tower/MainCamera.h"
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
  if (const Ref<MissionsManager> missions = Expected<MissionsManager>()) missions->PlayAgain();
  if (const Ref<GameManager> game = Expected<GameManager>()) game->ReloadScene();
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
  if (const auto mission = Expected<MissionLevelScreenManager>()) mission->MissionReviveDone = true;
  ball->Revive();
  if (const auto camera = Expected<MainCamera>()) camera->OnReviveCallback();
  if (const Ref<ReviveManager> revives = Expected<ReviveManager>()) revives->ManualRVButtonHide();
  CloseReviveScreen();
}

void MissionReviveScreen::CloseReviveScreen() {
  if (const Ref<PopupView> popup = FindAbove<PopupView>()) return popup->RequestClose();
  Object().SetActive(false);
}

}  // namespace game
