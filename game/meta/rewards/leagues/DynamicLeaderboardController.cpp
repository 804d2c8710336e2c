/*
 * Turns the score of a won level into a climb, saves its result and then shows it on the screen of
 * a popup. CountLevel has to come first: it fills climb_, which the correction, the display and
 * the video offer all read. ShowClimb hands that climb to the screen and listens to its events,
 * which lead either to RvWatch for another climb or to Next for going on. showing_ is advanced
 * whenever a display begins or ends, so that a late answer to a video does not reach the wrong
 * one.
 */
#include "game/meta/rewards/leagues/DynamicLeaderboardController.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"
#include "game/config/Config.h"
#include "game/config/MetaConfigs.h"
#include "game/flow/VortelAdsManager.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/kits/PlayerPrefsLong.h"
#include "game/meta/rewards/leagues/DynamicLeaderboardScreen.h"
#include "game/meta/rewards/leagues/LeaguesManager.h"
#include "game/meta/saga/profiles/CountryCodeProvider.h"
#include "game/ui/popups/ScenePopupBindings.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
static constexpr const char *currentScore = "Morvik_DynamicLeaderboard_CurrentScore", *video = "DoubleRV";
static constexpr int rivalCount = 18;
static constexpr const char* DEBUG_RANK_INCREASE_KEY = "Morvik_Debug_LeagueRankIncrease";

void DynamicLeaderboardController::OnStart() {
  CountryCodeProvider::RefreshSaved(PlayerPrefsKeys::VORTEL_LEADERBOARD_COUNTRY);
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(this, [this](bool isLoaded) {
    if (isLoaded) OfferVideo();
  });
  // Who has come to the very top climbs that league again after the next start.
  const Ref<LeaguesManager> leagues = LeaguesManager::Instance();
  // IsNumberOne() is false without a manager, so leagues is used only when there is one.
  if (IsNumberOne() && !LeaguesManager::SessionNumberOne) leagues->SetCurrentRank(leagues->GetStartRank());
}

std::int64_t DynamicLeaderboardController::GetCurrentScore() { return PlayerPrefsLong::Get(currentScore); }
bool DynamicLeaderboardController::IsNumberOne() const {
  const Ref<LeaguesManager> leagues = LeaguesManager::Instance();
  return leagues && leagues->IsFinalLeague() && leagues->GetCurrentRank() < 2;
}

// ---- the climb ----

void DynamicLeaderboardController::CountLevel(std::int64_t levelScore) {
  LeaguesManager& leagues = *LeaguesManager::Instance();
  LeaderboardClimb& way = climb_.emplace();
  way.league = &leagues.GetLeagueData();
  way.startPosition = std::max(leagues.GetCurrentRank(), 1);
  way.score = levelScore;
  // Adds to the stored score, which must not be overwritten until the end of this method;
  // scoreBelow also takes the old value.
  way.totalScore = GetCurrentScore() + levelScore;
  way.staysFirst = LeaguesManager::SessionNumberOne && IsNumberOne();
  // The others' scores are drawn anew for each climb, also for the first one that starts at the
  // very top. From then on they are kept, so only his own score grows there.
  if (!way.staysFirst || !rest || !rest->isAtTheTop) {
    rest = {GetCurrentScore(), Random::Shared().Below(4), way.staysFirst};
  }
  way.scoreBelow = rest->scoreBelow;
  way.spacing = rest->spacing;
  const RankRange range = way.league->leaderboardSettings.scrollRanksMinMax;
  // A positive debug value replaces the random draw, capped at his present rank. Otherwise he
  // climbs by a random number from the league's range, at least 1.
  const int forced = std::min(Preferences::GetInt(DEBUG_RANK_INCREASE_KEY), way.startPosition);
  way.ranks = forced > 0 ? forced + 1 : std::max(Random::Shared().Between(range.x, range.y), 1);
  // The first two of a league are promoted; there is nobody else at the top.
  if (way.EndPosition() <= 2 || Config<KWZLeagueConfig>().TestProgress) way.ranks = way.startPosition;
  // Must follow the last change of ranks, because it depends on the end position. Who is already
  // first is not promoted again.
  way.promotes = way.EndPosition() == 1 && !way.staysFirst;

  // Saved before anything is shown, so the result stands even if the game is closed during the
  // climb.
  PlayerPrefsLong::Set(currentScore, way.totalScore);
  way.promotes ? leagues.LeagueRankUp() : leagues.SetCurrentRank(way.EndPosition());
}

// Adds only the difference: a level counted with 100 and corrected to 130 raises the total by 30.
// The rank stays as it was decided, and the same score again changes nothing.
void DynamicLeaderboardController::CorrectScore(std::int64_t levelScore) {
  if (!climb_ || climb_->score == levelScore) return;
  climb_->totalScore += levelScore - std::exchange(climb_->score, levelScore);
  PlayerPrefsLong::Set(currentScore, climb_->totalScore);
}

void DynamicLeaderboardController::ShowDynamicLeaderboard() {
  if (leaguesDynamicLeaderboardScreen) return ShowClimb();  // another one, for a video
  const auto opened = [this](DynamicLeaderboardScreen&) { ShowClimb(); };
  const auto released = [this](PopupCompletion) { showing_.Next(); };
  ScenePopupBindings::Show<DynamicLeaderboardScreen>(*this, popup, opened, released, "win-flow");
  GoOnWhenItFails();
}

void DynamicLeaderboardController::ShowClimb() {
  // With no level counted there is nothing to show, but the flow must still go on.
  if (!climb_) return Next.Raise();
  // Drawn once and then kept, so he meets the same rivals in later climbs.
  if (rivals_.empty()) rivals_ = PlayerProfileGenerator::GetRandomProfiles(rivalCount);
  climb_->rivals = rivals_;
  climb_->player = PlayerProfileGenerator::GetOwnProfile();

  showing_.Next();
  Graphics::Dissolve(0.2f);
  DynamicLeaderboardScreen& screen = *leaguesDynamicLeaderboardScreen;
  // The same screen serves several climbs. Without emptying its events, each further climb would
  // add another handler and one click would count twice.
  screen.MultiplierClick = {};
  screen.MultiplierClick.Add(this, &DynamicLeaderboardController::OnMultiplierClick);
  screen.Finish = {};
  screen.Finish.Add(this, &DynamicLeaderboardController::OnFinish);
  screen.Show(*climb_);
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  // Has to follow Show, which clears the screen's mark of an offered video.
  if (ads && ads->IsVideoReady()) OfferVideo();
  sdk::MorvikTevla::TrackCustomEventWithContext("World Leaderboard Open");
}

// Called after each Show and whenever a video has loaded. The screen accepts one offer per climb,
// so the button is reported once.
void DynamicLeaderboardController::OfferVideo() {
  const bool hasWayUp = climb_ && !climb_->staysFirst;
  if (!hasWayUp || !leaguesDynamicLeaderboardScreen || !leaguesDynamicLeaderboardScreen->OfferVideo()) return;
  sdk::MorvikTevla::OnRewardedVideoButtonShown(video);
}

// Without a popup there is no button to press, so Next is raised here: at once if there is no
// request, or later if it ends as failed.
void DynamicLeaderboardController::GoOnWhenItFails() {
  const auto request = ScenePopupBindings::HandleFor(*this, popup);
  if (!request) return Next.Raise();
  request->Completed.Add(this, [this](PopupHandle& ended) {
    if (ended.Completion == PopupCompletion::Failed) Next.Raise();
  });
}

// ---- ways on ----

void DynamicLeaderboardController::OnMultiplierClick() {
  // The other ways on are locked while the video is up and are freed whether he has watched it or
  // not.
  const auto answered = [this](bool watched) {
    leaguesDynamicLeaderboardScreen->LetLeave(true);
    RvWatch.Raise(watched);
  };
  leaguesDynamicLeaderboardScreen->LetLeave(false);
  VortelAdsManager::Instance()->ShowVideo(showing_.Only(answered), video);
}

void DynamicLeaderboardController::OnFinish() {
  showing_.Next();
  const Ref<LeaguesManager> leagues = LeaguesManager::Instance();
  // Also one of an earlier promotion, when the game was killed before.
  LeaguesManager::IsChestWaiting() ? leagues->ShowRewardPanel() : OnNextClicked();
}

}  // namespace game
