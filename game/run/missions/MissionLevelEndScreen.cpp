/*
 * Shows how a mission ended, either as a win with its booster or as a miss with the share of
 * collected pick-ups. ShowEndScreen chooses between the two, and a completed video turns a miss
 * into a win through MissionLevelScreenManager::MissionFinishAction. Leaving reloads the scene,
 * for a miss after an interstitial if one is configured and available. Advert callbacks are
 * wrapped by `showing_`, which moves on with each showing and each suspension, so an answer meant
 * for an earlier showing has no effect.
 */
#include "game/run/missions/MissionLevelEndScreen.h"

#include "base/Text.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/widgets/Confetti.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/boosters/BoostersManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/missions/Mission.h"
#include "game/run/missions/MissionLevelScreenManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
constexpr const char* placement = "MissionGetMissingPickups";
constexpr float fillSeconds = 1.5f, popSeconds = 0.45f;

void MissionLevelEndScreen::OnCreated() {
  // `missed_` is read at the press, so the same button takes the winning route once a video has
  // turned the miss into a win.
  WhenClicked(continueButton, *this, [this] { missed_ ? ContinueOnFailButtonClicked() : ContinueButtonClicked(); });
  WhenClicked(missingPickupsButton, *this, &MissionLevelEndScreen::GetMissingPickupsRV);
  // A video may finish loading while the screen is open. `isLeaving_` keeps that from enabling the
  // button again during the advert on the way out.
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(
      this, [this](bool isLoaded) { SetInteractable(missingPickupsButton, isLoaded && !isLeaving_); });
}

void MissionLevelEndScreen::SuspendForLevelTransition() {
  // Outdates the advert callbacks, which are not tweens and so are not reached by StopTweens.
  showing_.Next();
  StopTweens(this);
}

void MissionLevelEndScreen::ShowEndScreen(const Mission& mission, int collected, int objective) {
  showing_.Next();
  isLeaving_ = false;
  currentMission_ = &mission;
  // Reaching the objective exactly is a win: 10 of 10 wins, 9 of 10 is a miss.
  missed_ = collected < objective;
  Show(continueButton, true);
  SetInteractable(continueButton, true);
  if (missed_) {
    ShowMissed(collected, objective);
  } else {
    ShowWon();
  }
}

// ---- won ----

void MissionLevelEndScreen::ShowWon() {
  // Both scenes are switched because this also runs after ShowMissed, when a video has supplied
  // the missing pick-ups.
  Show(missedPickupScene, false);
  Show(rewards, true);
  SetText(title, LocalizationManager::GetString("COMPLETED"));
  SetText(quantityText, Format("+ {}", currentMission_->rewardQuantity));
  if (confetti) confetti->Play();
  SagaMapSoundManager::Play(SagaMapSoundEffectType::GoldPlatform);
  ShowCorrespondingRewardScene(currentMission_->rewardType);
}

void MissionLevelEndScreen::ShowCorrespondingRewardScene(MissionRewardType type) {
  if (Config<KWZMissionConfig>().AutoContinueWinScreen) AutoContinueWinScreen();
  const BoostersManager::BoosterType booster = BoostersManager::BoosterFor(type);
  SetSprite(reward, BoostersManager::PictureOf(booster));
  SetText(effectText, BoostersManager::WhatItDoes(booster));
  float delay = 0;
  for (const Ref<Component>& part : {Ref<Component>(reward), Ref<Component>(quantityText)}) {
    // A part that is not set adds no delay; with both set, the quantity starts 0.225 seconds after
    // the picture.
    if (!part) continue;
    part->Place().SetScale(0);
    part->Place().ScaleTo(1, popSeconds).Ease(Ease::OutBack, 2.2f).Delay(delay).Play(this);
    delay += popSeconds / 2;
  }
}

void MissionLevelEndScreen::AutoContinueWinScreen() {
  Show(continueButton, false);
  const float seconds = Config<KWZMissionConfig>().AutoContinueWinScreenDuration;
  // Drops an earlier countdown, so that only the latest one can continue.
  autoContinue_.Stop();
  autoContinue_ = CallAfter(this, ForegroundSeconds(seconds), [this] { ContinueButtonClicked(); });
}

// ---- missed ----

void MissionLevelEndScreen::ShowMissed(int collected, int objective) {
  Show(rewards, false);
  Show(missedPickupScene, true);
  SetText(title, LocalizationManager::Capitals(currentMission_->Title()));
  // Integer division rounds down, so a miss stays below 100: 7 of 9 gives 700 / 9 = 77. An
  // objective of 0 gives 0 instead of a division by zero.
  const int percent = objective > 0 ? collected * 100 / objective : 0;
  SetText(percentText, LocalizationManager::GetString("PERCENT_COMPLETE", Format("{}", percent)));
  SetText(missedText, Format("{}/{} <sprite name=\"icons/gem-stone!\">", collected, objective));
  ShowCorrespondingFailVisual(currentMission_->rewardType, static_cast<float>(percent));
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (!missingPickupsButton) return;
  missingPickupsButton->SetInteractable(ads && ads->IsVideoReady());
  // The offer is reported as shown only if the player can press it.
  if (missingPickupsButton->IsInteractable()) sdk::MorvikTevla::OnRewardedVideoButtonShown(placement);
}

void MissionLevelEndScreen::ShowCorrespondingFailVisual(MissionRewardType type, float percent) {
  const std::string picture = BoostersManager::PictureOf(BoostersManager::BoosterFor(type));
  for (const Ref<Picture>& one : {missedReward, filler}) SetSprite(one, picture);
  if (!filler) return;
  filler->SetFill(0);
  // The fill runs from 0 to 1, so 77 percent becomes 0.77.
  filler->FillTo(percent / 100, fillSeconds).Play(this);
}

void MissionLevelEndScreen::GetMissingPickupsRV() {
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (!ads || !ads->IsVideoReady()) return;
  SetInteractable(continueButton, false);  // until the video has ended
  ads->ShowVideo(showing_.Only([this](bool success) { MissionCompletedByRV(success); }), placement);
}

void MissionLevelEndScreen::MissionCompletedByRV(bool success) {
  // Enabled whatever the result, so a failed video still leaves the player a way on.
  SetInteractable(continueButton, true);
  const auto mission = MissionLevelScreenManager::Instance();
  // With `missed_` already cleared, a repeated success does nothing more.
  if (!success || !missed_ || !mission) return;
  missed_ = false;
  // Pays the booster and marks the mission completed, which was left out when the ball arrived
  // with too few pick-ups.
  mission->MissionFinishAction();
  ShowWon();
}

// ---- leaving ----

void MissionLevelEndScreen::ContinueButtonClicked() {
  // Blocks a second press while the scene reloads.
  SetInteractable(continueButton, false);
  if (const Ref<GameManager> game = Expected<GameManager>()) game->ReloadScene();
}

void MissionLevelEndScreen::ContinueOnFailButtonClicked() {
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  // Without the setting, the manager or a ready interstitial, the screen is left directly.
  if (!Config<KWZMissionConfig>().OnFinishFailFS || !ads || !sdk::MorvikTevla::IsInterstitialAvailable()) {
    return ContinueButtonClicked();
  }
  SetInteractable(continueButton, false);
  isLeaving_ = true;
  SetInteractable(missingPickupsButton, false);
  ads->ShowInterstitial(showing_.Only([this] { ContinueButtonClicked(); }), "FSMissionFinishFail");
}

}  // namespace game
