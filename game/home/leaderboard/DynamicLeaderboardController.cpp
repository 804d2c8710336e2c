#include "game/home/leaderboard/DynamicLeaderboardController.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"
#include "game/common/config/Config.h"
#include "game/common/config/FeatureManager.h"
#include "game/common/config/LeagueConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/home/leaderboard/DynamicLeaderboardScreen.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/parts/namesandphotos/CountryCodeProvider.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/ball/PlayerScoreSystem.h"
#include "game/run/ballskins/IBallShop.h"
#include "game/run/flow/LevelBreak.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

void DynamicLeaderboardController::OnCreated() {
  isLeague_ = Config<KWZLeagueConfig>().Enabled;
  BindScreen();
}

void DynamicLeaderboardController::OnStart() {
  KnownFromStart::OnStart();
  constexpr int againFrom = 1500;
  CountryCodeProvider::RefreshSaved(COUNTRY_CODE_KEY);
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(this, [this](bool isLoaded) {
    if (isLoaded) OfferVideo();
  });
  // After reaching the very top, the player climbs again from the next program start. No start rank is stored: it would
  // replace the rank that the player has reached since on another device.
  if (IsNumberOne() && !LeaguesManager::SessionNumberOne) Preferences::Delete(PlayerPrefsKeys::LEAGUE_RANK);
  if (!isLeague_ && GetCurrentRank() <= 1) SetCurrentRank(againFrom);
}

bool DynamicLeaderboardController::HasAppeared() {
  const int reached = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL) + 1;
  return FeatureManager::Config().WorldLeaderboard && Config<KWZLeagueConfig>().Enabled &&
         reached >= Config<WorldLeaderboardConfig>().AppearLevel;
}

// ---- rank and score ----

std::int64_t DynamicLeaderboardController::GetCurrentScore() { return PlayerPrefsLong::Get(CURRENT_SCORE_KEY); }
void DynamicLeaderboardController::SetCurrentScore(std::int64_t score) {
  PlayerPrefsLong::Set(CURRENT_SCORE_KEY, score);
}

int DynamicLeaderboardController::GetCurrentRank() const {
  const Ref<LeaguesManager> leagues = LeaguesManager::Instance();
  if (isLeague_ && leagues) return leagues->GetCurrentRank();
  return Preferences::GetInt(CURRENT_RANK_KEY, Config<WorldLeaderboardConfig>().StartingRank);
}
void DynamicLeaderboardController::SetCurrentRank(int rank) {
  const bool isOfLeague = isLeague_ && LeaguesManager::Instance();
  isOfLeague ? LeaguesManager::SetCurrentRank(rank) : Preferences::Set(CURRENT_RANK_KEY, rank);
}

const DynamicLeaderboardSettingsModel& DynamicLeaderboardController::GetSettings() const {
  const Ref<LeaguesManager> leagues = LeaguesManager::Instance();
  return isLeague_ && leagues ? leagues->GetLeagueData().leaderboardSettings : settings;
}
Ref<DynamicLeaderboardScreen> DynamicLeaderboardController::GetLeaderboardScreen() const {
  return isLeague_ ? leaguesDynamicLeaderboardScreen : dynamicLeaderboardScreen;
}
std::string DynamicLeaderboardController::LocalCountryCode() { return Preferences::GetText(COUNTRY_CODE_KEY); }

bool DynamicLeaderboardController::IsNumberOne() const {
  const Ref<LeaguesManager> leagues = LeaguesManager::Instance();
  return isLeague_ && leagues && leagues->IsFinalLeague() && leagues->GetCurrentRank() < 2;
}

// ---- the climb ----

static int DrawRanks(const LeaderboardClimb& way) {
  const int toTheTop = way.startPosition, last = way.settings->lastPlaces;
  if (way.league && Config<KWZLeagueConfig>().TestProgress) return toTheTop;
  const bool isTopNear = toTheTop <= last;
  const RankRange range = isTopNear ? way.settings->lastRanksMinMax : way.settings->scrollRanksMinMax;
  const int forced = std::min(Preferences::GetInt(PlayerPrefsKeys::DEBUG_RANK_INCREASE_KEY), toTheTop);
  int ranks = forced > 0 ? forced + 1 : std::max(Random::Shared().Between(range.x, range.y), 0);
  if (forced <= 0 && !isTopNear && last > 0) ranks = std::min(ranks, toTheTop - last + 1);
  const int enough = way.league ? toTheTop - 1 : toTheTop;  // the first two ranks of a league are promoted
  return ranks < enough ? ranks : toTheTop;
}

void DynamicLeaderboardController::CountLevel(std::int64_t levelScore) {
  const Ref<LeaguesManager> leagues = isLeague_ ? LeaguesManager::Instance() : nullptr;
  LeaderboardClimb& way = climb_.emplace();
  way.league = leagues ? &leagues->GetLeagueData() : nullptr;
  way.settings = GetSettings();
  way.hasUnevenScores = hasUnevenScores;
  way.startPosition = std::max(GetCurrentRank(), 1);
  way.score = levelScore;
  way.totalScore = GetCurrentScore() + levelScore;
  way.staysFirst = LeaguesManager::SessionNumberOne && IsNumberOne();
  if (!way.staysFirst || !*rest || !(*rest)->isAtTheTop) {
    *rest = {GetCurrentScore(), Random::Shared().Below(4), way.staysFirst};
  }
  way.scoreBelow = (*rest)->scoreBelow;
  way.spacing = (*rest)->spacing;
  way.ranks = DrawRanks(way);
  way.promotes = leagues && way.EndPosition() == 1 && !way.staysFirst;
  way.isFirst = leagues && leagues->GetCurrentLeagueIndex() == 0 && !LeaguesManager::HasRank();

  SetCurrentScore(way.totalScore);
  way.promotes ? leagues->LeagueRankUp() : SetCurrentRank(way.EndPosition());
}

void DynamicLeaderboardController::LevelWon() {
  if (HasAppeared()) CountLevel(PlayerScoreSystem::Total());
}
void DynamicLeaderboardController::WinScored() {
  if (HasAppeared()) CorrectScore(PlayerScoreSystem::Total());
}

void DynamicLeaderboardController::CorrectScore(std::int64_t levelScore) {
  if (!climb_ || climb_->score == levelScore) return;
  climb_->totalScore += levelScore - std::exchange(climb_->score, levelScore);
  SetCurrentScore(climb_->totalScore);
}

bool DynamicLeaderboardController::IsDue() const {
  if (!climb_ || climb_->promotes) return true;
  return climb_->HasNews() && LevelBreak::HasRoomFor(LevelBreak::Screen::League);
}

void DynamicLeaderboardController::ShowDynamicLeaderboard() {
  if (!isLeague_ || leaguesDynamicLeaderboardScreen) return ShowClimb();  // another climb after a video
  const auto opened = [this](DynamicLeaderboardScreen&) {
    ShowClimb();
    if (playRequested_) Play();
  };
  const auto released = [this](PopupCompletion completion) { ReleaseScreen(completion); };
  if (!ScenePopupBindings::Show<DynamicLeaderboardScreen>(*this, popup, opened, released, GamePopupRequests::WinFlow)) {
    return ShowClimb();
  }
  ScenePopupBindings::WhenItFails(*this, popup, [this] { Next.Raise(); });
}

float DynamicLeaderboardController::ShowDynamicLeaderboard(std::int64_t levelScore, bool) {
  constexpr float climbTime = 2;
  const bool isOpening = !leaguesDynamicLeaderboardScreen && ScenePopupBindings::IsShowing(*this, popup);
  if (isOpening) return climbTime;  // the level is already counted
  CountLevel(levelScore);
  ShowDynamicLeaderboard();
  return climbTime;
}

// In a league the player has the same name, picture and flag as on every other screen, without leagues only "You".
PlayerProfile DynamicLeaderboardController::OwnProfile() const {
  if (isLeague_) return PlayerProfileGenerator::GetOwnProfile();
  const std::string stored = LocalCountryCode();
  return PlayerProfileGenerator::GetProfile(LocalizationManager::GetString("YOU"), stored.empty() ? "FR" : stored);
}

void DynamicLeaderboardController::ShowClimb() {
  sdk::MorvikTevla::TrackCustomEventWithContext("World Leaderboard Open");
  const Ref<DynamicLeaderboardScreen> screen = GetLeaderboardScreen();
  if (!climb_ || !screen) return Next.Raise();
  if (rivals_.empty()) DrawRivals();
  climb_->rivals = rivals_;
  climb_->player = OwnProfile();
  LevelBreak::Note(LevelBreak::Screen::League);
  Graphics::Dissolve(0.2f);
  showing_.Next();
  BindScreen();
  ShowGroup(false);
  ShowGroup(true);
  screen->Show(*climb_);
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (ads && ads->IsVideoReady()) OfferVideo();
}

// Draws small groups of rivals: pictures are unique within a group, and there are few pictures.
void DynamicLeaderboardController::DrawRivals() {
  constexpr int atOnce = 18;
  for (int draw = 0; draw < rivalDraws; ++draw) {
    std::ranges::move(PlayerProfileGenerator::GetRandomProfiles(atOnce), std::back_inserter(rivals_));
  }
}

void DynamicLeaderboardController::BindScreen() {
  const Ref<DynamicLeaderboardScreen> screen = GetLeaderboardScreen();
  if (!screen || screen == boundScreen_) return;
  Unbind();
  boundScreen_ = screen;
  screen->MultiplierClick.Add(this, &DynamicLeaderboardController::OnMultiplierClick);
  screen->Finish.Add(this, &DynamicLeaderboardController::OnFinish);
}
void DynamicLeaderboardController::Unbind() {
  const Ref<DynamicLeaderboardScreen> screen = std::exchange(boundScreen_, nullptr);
  if (!screen) return;
  screen->MultiplierClick.Remove(this, &DynamicLeaderboardController::OnMultiplierClick);
  screen->Finish.Remove(this, &DynamicLeaderboardController::OnFinish);
}

Playback DynamicLeaderboardController::Play() {
  playRequested_ = true;
  return boundScreen_ ? boundScreen_->Play() : Playback();
}

void DynamicLeaderboardController::ReleaseScreen(PopupCompletion) {
  showing_.Next();
  playRequested_ = false;
  Unbind();
}

void DynamicLeaderboardController::Hide() {
  showing_.Next();
  if (isLeague_ && ScenePopupBindings::Hide(*this, popup)) return;
  if (boundScreen_) boundScreen_->Hide();
  ShowGroup(false);
}
void DynamicLeaderboardController::ShowGroup(bool shown) {
  if (isLeague_ && leaderboardUIGroup) leaderboardUIGroup->SetActive(shown);
}
void DynamicLeaderboardController::HideRvButton() {
  if (boundScreen_) boundScreen_->KillButtons();
}

bool DynamicLeaderboardController::MayOfferVideo() const {
  if (waitsForShop && !IBallShop::IsShopIntroduced()) return false;
  return climb_ && (!offersVideoNearTop || climb_->IsTopNear());
}

void DynamicLeaderboardController::OfferVideo() {
  if (!MayOfferVideo() || !boundScreen_ || !boundScreen_->OfferVideo()) return;
  if (climb_->score > 0) sdk::MorvikTevla::OnRewardedVideoButtonShown(RV_TAG);
}

// ---- buttons ----

void DynamicLeaderboardController::OnMultiplierClick() {
  const Ref<DynamicLeaderboardScreen> screen = boundScreen_;
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (!screen) return;
  const auto answered = [this, screen](bool watched) {
    if (!screen || screen != boundScreen_) return;
    screen->HideButtons();
    RvWatch.Raise(watched);
    if (isLeague_) OnHighlightArrow.Raise();
  };
  ads ? ads->ShowVideo(showing_.Only(answered), RV_TAG) : answered(false);
}

void DynamicLeaderboardController::OnFinish() {
  showing_.Next();
  // Also opens the chest of an earlier promotion, for example if the program was killed before.
  const Ref<LeaguesManager> leagues = isLeague_ ? LeaguesManager::Instance() : nullptr;
  if (leagues && LeaguesManager::IsChestWaiting()) return leagues->ShowRewardPanel();
  OnNextClicked();
}

}  // namespace game
