#include "game/meta/saga/missions/MissionLevelEndScreen.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/config/MissionConfigs.h"
#include "game/flow/GameManager.h"
#include "game/flow/VortelAdsManager.h"
#include "game/meta/saga/missions/Mission.h"
#include "game/meta/saga/missions/MissionLevelScreenManager.h"
#include "game/meta/saga/run/BoostersManager.h"
#include "game/sound/SagaMapSoundManager.h"
#include "game/texts/LocalizationManager.h"
#include "game/ui/hud/Confetti.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
constexpr const char* placement = "MissionGetMissingPickups";
constexpr float fillSeconds = 1.5f, popSeconds = 0.45f;

void MissionLevelEndScreen::OnCreated() {
  continueButton->Clicked.Add(this, [this] { missed_ ? ContinueOnFailButtonClicked() : ContinueButtonClicked(); });
  missingPickupsButton->Clicked.Add(this, &MissionLevelEndScreen::GetMissingPickupsRV);
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(
      this, [this](bool isLoaded) { missingPickupsButton->SetInteractable(isLoaded); });
}

void MissionLevelEndScreen::OnDisabled() {
  showing_.Next();
  StopTweens(this);
}

void MissionLevelEndScreen::ShowEndScreen(const Mission& mission, int collected, int objective) {
  showing_.Next();
  currentMission_ = &mission;
  missed_ = collected < objective;
  continueButton->Object().SetActive(true);
  continueButton->SetInteractable(true);
  if (missed_) {
    ShowMissed(collected, objective);
  } else {
    ShowWon();
  }
}

// ---- won ----

void MissionLevelEndScreen::ShowWon() {
  missedPickupScene->Object().SetActive(false);
  rewards->Object().SetActive(true);
  title->SetText(LocalizationManager::GetString("COMPLETED"));
  quantityText->SetText(Format("+ {}", currentMission_->rewardQuantity));
  confetti->Play();
  SagaMapSoundManager::Play(SagaMapSoundEffectType::GoldPlatform);
  ShowCorrespondingRewardScene(currentMission_->rewardType);
}

void MissionLevelEndScreen::ShowCorrespondingRewardScene(MissionRewardType type) {
  if (Config<KWZMissionConfig>().AutoContinueWinScreen) AutoContinueWinScreen();
  const BoostersManager::BoosterType booster = BoostersManager::BoosterFor(type);
  reward->SetSprite(BoostersManager::PictureOf(booster));
  effectText->SetText(BoostersManager::WhatItDoes(booster));
  float delay = 0;
  for (const Ref<Transform>& part : {Ref<Transform>(reward->Place()), Ref<Transform>(quantityText->Place())}) {
    part->SetScale(0);
    part->ScaleTo(1, popSeconds).Ease(Ease::OutBack, 2.2f).Delay(delay).Play(this);
    delay += popSeconds / 2;
  }
}

void MissionLevelEndScreen::AutoContinueWinScreen() {
  continueButton->Object().SetActive(false);
  const float seconds = Config<KWZMissionConfig>().AutoContinueWinScreenDuration;
  autoContinue_.Stop();
  autoContinue_ = CallAfter(this, RealSeconds(seconds), [this] { ContinueButtonClicked(); });
}

// ---- missed ----

void MissionLevelEndScreen::ShowMissed(int collected, int objective) {
  rewards->Object().SetActive(false);
  missedPickupScene->Object().SetActive(true);
  title->SetText(LocalizationManager::Capitals(currentMission_->Title()));
  const int percent = objective > 0 ? collected * 100 / objective : 0;
  percentText->SetText(LocalizationManager::GetString("PERCENT_COMPLETE", Format("{}", percent)));
  missedText->SetText(Format("{}/{} <sprite name=\"icons/gem-stone!\">", collected, objective));
  ShowCorrespondingFailVisual(currentMission_->rewardType, static_cast<float>(percent));
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  missingPickupsButton->SetInteractable(ads && ads->IsVideoReady());
  if (missingPickupsButton->IsInteractable()) sdk::MorvikTevla::OnRewardedVideoButtonShown(placement);
}

void MissionLevelEndScreen::ShowCorrespondingFailVisual(MissionRewardType type, float percent) {
  const std::string picture = BoostersManager::PictureOf(BoostersManager::BoosterFor(type));
  for (const Ref<Picture>& one : {missedReward, filler}) one->SetSprite(picture);
  filler->SetFill(0);
  filler->FillTo(percent / 100, fillSeconds).Play(this);
}

void MissionLevelEndScreen::GetMissingPickupsRV() {
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (!ads || !ads->IsVideoReady()) return;
  continueButton->SetInteractable(false);  // until it is answered
  ads->ShowVideo(showing_.Only([this](bool success) { MissionCompletedByRV(success); }), placement);
}

void MissionLevelEndScreen::MissionCompletedByRV(bool success) {
  continueButton->SetInteractable(true);
  const auto mission = First<MissionLevelScreenManager>();
  if (!success || !missed_ || !mission) return;
  missed_ = false;
  mission->MissionFinishAction();
  ShowWon();
}

// ---- on ----

void MissionLevelEndScreen::ContinueButtonClicked() {
  continueButton->SetInteractable(false);
  if (const Ref<GameManager> game = GameManager::Instance()) game->ReloadScene();
}

void MissionLevelEndScreen::ContinueOnFailButtonClicked() {
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (!Config<KWZMissionConfig>().OnFinishFailFS || !ads || !sdk::MorvikTevla::IsInterstitialAvailable()) {
    return ContinueButtonClicked();
  }
  continueButton->SetInteractable(false);
  ads->ShowInterstitial(showing_.Only([this] { ContinueButtonClicked(); }), "FSMissionFinishFail");
}

}  // namespace game
