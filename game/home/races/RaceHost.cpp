#include "game/home/races/RaceHost.h"

#include "engine/platform/Clock.h"
#include "game/common/config/Config.h"
#include "game/common/config/RaceConfigs.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/GamePause.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/races/RaceModePopupEnd.h"
#include "game/home/races/RaceModePopupStart.h"
#include "game/home/races/RaceModeRaceProgressUI.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/namesandphotos/CountryCodeProvider.h"
#include "game/parts/namesandphotos/PlayerProfileData.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "game/save/CurrencyManager.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"

namespace game {
using Keys = PlayerPrefsKeys;
using Names = Constants::Tracking;

void RaceHost::OnStart() {
  CountryCodeProvider::RefreshSaved(Keys::VORTEL_LEADERBOARD_COUNTRY);
  PlayerProfileData::Changed.Add(this, [this] {
    RefreshOwnProfile();
    UpdateRaceUI(-1);
  });
  RefreshOwnProfile();
}

void RaceHost::RefreshOwnProfile() { realPlayerProfile = PlayerProfileGenerator::GetOwnProfile(); }

void RaceHost::SetRacerDatasFromSave() {
  race = Race::Load();
  RefreshOwnProfile();  // a web service may have found the player's country since the last time
}

void RaceHost::OnPause(bool paused) {
  if (paused) SaveRacerDatas();
}

// Stores nothing if the race has already ended, for example together with the player's account.
void RaceHost::SaveRacerDatas() const {
  if (runsHere_ && (Race::IsInProgress() || Race::IsOver())) race.SaveRacerDatas();
}

// ---- the offer ----

bool RaceHost::CanOfferRace() const {
  if (!Config<KWZRaceModeRemoteConfig>().RaceMode || Race::IsInProgress() || Race::IsOver()) return false;
  return CurrentLevel() >= Race::NextLevelToAsk();
}

void RaceHost::ShowStartPopup() {
  if (IsBetweenLevels()) return;
  const auto opened = stay_.Only([this](RaceModePopupStart& popup) { Offer(popup); });
  if (ScenePopupBindings::Show<RaceModePopupStart>(*this, startPopup, opened) || !raceStartPopup) return;
  ShowPlaced(*raceStartPopup);
  Offer(*raceStartPopup);
}

bool RaceHost::GetPopupStatus() const { return IsShown(startPopup, raceStartPopup); }

bool RaceHost::IsShown(const char* popup, const Ref<Component>& placed) const {
  return ScenePopupBindings::IsShowing(*this, popup) || (placed && placed->Object().IsActive());
}

void RaceHost::ShowPlaced(Component& view) {
  NavBarManager::BlockNavBarVisibility(this);
  view.Object().SetActive(true);
}
void RaceHost::HideView(const char* popup, const Ref<Component>& placed, bool showsBar) {
  if (ScenePopupBindings::Hide(*this, popup) || !placed) return;
  placed->Object().SetActive(false);
  NavBarManager::UnblockNavBarVisibility(this, showsBar);
}
void RaceHost::HideStartPopup(bool showsBar) { HideView(startPopup, raceStartPopup, showsBar); }

void RaceHost::Offer(RaceModePopupStart& popup) {
  isWatching_ = false;
  LogInfo("ShowStartPopup");
  if (!Race::IsInProgress()) Race::SetCourse(CurrentLevel());
  racersProfiles_ = PlayerProfileGenerator::GetRandomProfiles(Race::RacerCount);
  RefreshOwnProfile();
  popup.SetupStarUI({.player = realPlayerProfile,
                     .rivals = racersProfiles_,
                     .goal = CurrentLevel() + RaceRules::Get().raceLenght,
                     .needsVideo = NeedsVideo()});
  SetInteractable(popup.playWithVideo, CanAccept());
}

// True after the first race, unless races are free.
bool RaceHost::NeedsVideo() { return !Config<KWZRaceModeRemoteConfig>().FreeRaceMode && Race::HasRacedBefore(); }

bool RaceHost::CanAccept() {
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  return !NeedsVideo() || (ads && ads->IsVideoReady());
}

// False for a second tap, and for an offer beside a running race, which continues.
bool RaceHost::CanAnswer() {
  if (isWatching_ || IsBetweenLevels()) return false;
  if (!Race::IsInProgress() && !Race::IsOver()) return true;
  HideStartPopup(true);
  return false;
}

void RaceHost::PlayClicked() {
  if (!CanAnswer()) return;
  VortelAnalyticsManager::Track(Names::RaceMode::c_RACE_STARTED_ID, Context());
  PlayRaceClicked(NeedsVideo());
}

void RaceHost::PlayRaceClicked(bool isRV) {
  if (!CanAnswer()) return;
  if (!isRV) return Accept();
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (!ads || !ads->IsVideoReady()) return;
  const auto offer = ScenePopupBindings::HandleFor(*this, startPopup);
  isWatching_ = true;
  const auto answered = [this, offer](bool watched) {
    isWatching_ = false;
    if (watched && (offer ? !offer->IsCompleted() : GetPopupStatus())) Accept();
  };
  ads->ShowVideo(stay_.Only(answered), "RaceMode_RaceStarted");
}

void RaceHost::Accept() {
  HideStartPopup(false);
  if (racersProfiles_.empty()) racersProfiles_ = PlayerProfileGenerator::GetRandomProfiles(Race::RacerCount);
  race = Race::Begin(CurrentLevel(), racersProfiles_);
  RunRace();
  OnRaceChanged();
}

void RaceHost::CloseStartPopup() {
  if (!CanAnswer()) return;
  HideStartPopup(true);
  OnOfferClosed();
}

// ---- the result ----

void RaceHost::ShowEndPopup() {
  LevelBreak::Note(LevelBreak::Screen::RaceResult);
  const bool isOnPodium = race.IsPlayerOnPodium();
  const auto opened = [this, isOnPodium](RaceModePopupEnd& popup) {
    LogInfo("ShowEndPopup is winner => {}", isOnPodium ? "True" : "False");
    popup.Show(*this);
  };
  const char* const id = isOnPodium ? podiumPopup : noPodiumPopup;
  const Ref<RaceModePopupEnd> placed = isOnPodium ? endPopupPodium : endPopupNoPodium;
  if (ScenePopupBindings::Show<RaceModePopupEnd>(*this, id, stay_.Only(opened)) || !placed) return;
  ShowPlaced(*placed);
  opened(*placed);
}

bool RaceHost::TryClaimResultReward(int coins, bool doubled) {
  if (!Race::IsOver()) return false;
  Race::End();  // saved together with the coins
  race = {};
  CurrencyManager::AddCurrency(coins);
  sdk::Properties context = Context();
  context[Names::RaceMode::c_COIN_GAIN_ID] = coins;
  context[Names::RaceMode::c_DOUBLE_REWARD_ID] = doubled;
  VortelAnalyticsManager::Track(Names::RaceMode::c_RACE_FINISHED_ID, context);
  if (const Ref<NavBarManager> bar = Expected<NavBarManager>()) bar->HideRaceOverIcon();
  OnRaceChanged();
  return true;
}

void RaceHost::CloseEndPopup() { HideResults(true); }
void RaceHost::HideResults(bool showsBar) {
  HideView(podiumPopup, endPopupPodium, showsBar);
  HideView(noPodiumPopup, endPopupNoPodium, showsBar);
}

// ---- running the race ----

void RaceHost::RunRace() {
  if (progressUI) progressUI->SetupProgressUI(*this);
  runsHere_ = true;
  raceLoop_.Stop();
  if (!race.allRacersFinished) raceLoop_ = StartRoutine(Run());
}

// Rivals also run while the screen rests, but wait while a missing connection blocks the player.
Routine RaceHost::Run() {
  double next = Clock::ForegroundTime() + 1;
  while (!race.allRacersFinished) {
    co_await Until([next] { return Clock::ForegroundTime() >= next; });
    if (GamePause::IsHeldBy(GamePause::Reason::Offline)) next = Clock::ForegroundTime() + 1;
    for (; next <= Clock::ForegroundTime() && !race.allRacersFinished; ++next) {
      race.Tick([this](int racer) { OnRacerWonLevel(racer); });
    }
  }
}

void RaceHost::HoldRace() {
  SaveRacerDatas();
  runsHere_ = false;
  raceLoop_.Stop();
}

sdk::Properties RaceHost::Context() const {
  return {{Names::Level::c_LEVEL_NUMBER_ID, CurrentLevel() + 1},
          {Names::c_GAME_COUNT_ID, sdk::AnalyticsStorageHelper::Instance().GetGameCount()}};
}

}  // namespace game
