#include "game/meta/rewards/DynamicLeaderboardController.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"
#include "game/config/Config.h"
#include "game/config/MetaConfigs.h"
#include "game/flow/VortelAdsManager.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/kits/PlayerPrefsLong.h"
#include "game/meta/rewards/DynamicLeaderboardScreen.h"
#include "game/meta/rewards/LeaguesManager.h"
#include "game/meta/saga/CountryCodeProvider.h"
#include "game/ui/LocalizationManager.h"
#include "game/ui/ScenePopupBindings.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
static constexpr const char *currentScore = "Morvik_DynamicLeaderboard_CurrentScore", *video = "DoubleRV";
static constexpr int rivalCount = 18;

void DynamicLeaderboardController::OnStart() {
  CountryCodeProvider::RefreshSaved(PlayerPrefsKeys::VORTEL_LEADERBOARD_COUNTRY);
  // Who has come to the very top climbs that league again after the next start.
  const Ref<LeaguesManager> leagues = LeaguesManager::Instance();
  if (IsNumberOne() && !LeaguesManager::SessionNumberOne) leagues->SetCurrentRank(leagues->GetStartRank());
}

std::int64_t DynamicLeaderboardController::GetCurrentScore() { return PlayerPrefsLong::Get(currentScore); }
bool DynamicLeaderboardController::IsNumberOne() const {
  const Ref<LeaguesManager> leagues = LeaguesManager::Instance();
  return leagues && leagues->IsFinalLeague() && leagues->GetCurrentRank() < 2;
}

// ---- the climb ----

void DynamicLeaderboardController::ShowDynamicLeaderboard(std::int64_t levelScore) {
  if (!leaguesDynamicLeaderboardScreen) {
    const auto ready = [this, levelScore] { ShowDynamicLeaderboard(levelScore); };
    const auto released = [this](PopupCompletion) { showing.Next(); };
    if (ScenePopupBindings::Show(*this, popup, ready, released, "win-flow")) {
      const auto request = ScenePopupBindings::HandleFor(*this, popup);
      const auto ended = [this](PopupHandle& handle) {
        if (!handle.WasShown && handle.Completion == PopupCompletion::Failed) Next.Raise();
      };
      return request ? void(request->Completed.Add(this, ended)) : Next.Raise();
    }
  }
  const LeaderboardClimb climb = CountLevel(levelScore);
  sdk::MorvikTevla::TrackCustomEventWithContext("World Leaderboard Open");
  if (!leaguesDynamicLeaderboardScreen) return Next.Raise();
  showing.Next();
  Graphics::Dissolve(0.2f);
  DynamicLeaderboardScreen& screen = *leaguesDynamicLeaderboardScreen;
  screen.MultiplierClick = {};
  screen.MultiplierClick.Add(this, &DynamicLeaderboardController::OnMultiplierClick);
  screen.Finish = {};
  screen.Finish.Add(this, &DynamicLeaderboardController::OnFinish);
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  const bool hasVideo = ads && ads->IsVideoReady();
  if (hasVideo) sdk::MorvikTevla::OnRewardedVideoButtonShown(video);
  screen.Show(climb, hasVideo);
}

// Whatever the player sees of it and when, from now on it has happened.
LeaderboardClimb DynamicLeaderboardController::CountLevel(std::int64_t levelScore) {
  LeaguesManager& leagues = *LeaguesManager::Instance();
  LeaderboardClimb climb;
  climb.league = &leagues.GetLeagueData();
  climb.startPosition = std::max(leagues.GetCurrentRank(), 1);
  climb.score = levelScore;
  climb.totalScore = GetCurrentScore() + levelScore;
  climb.staysFirst = LeaguesManager::SessionNumberOne && IsNumberOne();
  if (!climb.staysFirst || !rest) rest = {GetCurrentScore(), Random::Shared().Below(4)};
  climb.scoreBelow = rest->scoreBelow;
  climb.spacing = rest->spacing;
  if (rivals.empty()) rivals = PlayerProfileGenerator::GetRandomProfiles(rivalCount);
  climb.rivals = rivals;
  const std::string country = Preferences::GetText(PlayerPrefsKeys::VORTEL_LEADERBOARD_COUNTRY, "US");
  climb.player = PlayerProfileGenerator::GetProfile(LocalizationManager::GetString("YOU"), country);

  const RankRange range = climb.league->leaderboardSettings.scrollRanksMinMax;
  climb.ranks = std::max(Random::Shared().Between(range.x, range.y), 1);
  // The first two of a league are promoted; there is nobody else at the top.
  if (climb.EndPosition() <= 2 || Config<KWZLeagueConfig>().TestProgress) climb.ranks = climb.startPosition;
  climb.promotes = climb.EndPosition() == 1 && !climb.staysFirst;

  PlayerPrefsLong::Set(currentScore, climb.totalScore);
  climb.promotes ? leagues.LeagueRankUp() : leagues.SetCurrentRank(climb.EndPosition());
  return climb;
}

// ---- ways on ----

void DynamicLeaderboardController::OnMultiplierClick() {
  const auto answered = [this](bool watched) { RvWatch.Raise(watched); };
  VortelAdsManager::Instance()->ShowVideo(showing.Only(answered), video);
}

void DynamicLeaderboardController::OnFinish() {
  showing.Next();
  const Ref<LeaguesManager> leagues = LeaguesManager::Instance();
  // Also one of an earlier promotion, when the game was killed before.
  LeaguesManager::IsChestWaiting() ? leagues->ShowRewardPanel() : OnNextClicked();
}

}  // namespace game
