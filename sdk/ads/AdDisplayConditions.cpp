/*
 * Answers whether an interstitial may come now, and how long is left, from the remote timings, the
 * foreground clock, the games played and what is saved on the device. The owner reports
 * interstitials, rewarded videos and games; Check weighs these anew on each call and changes
 * nothing. Until the player's very first interstitial, the play time is saved when focus is lost,
 * so that the rule on total play time can span several starts.
 */
#include "sdk/ads/AdDisplayConditions.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/platform/AppEvents.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/core/TrustedTimeService.h"
#include "sdk/facade/RemoteTuning.h"
#include "sdk/lyr/LyrLogger.h"

namespace sdk {
using engine::Clock;
using engine::Preferences;

RECORD_FIELDS(AdFrequencyConfiguration, cumulativeDelayInSecondsBeforeFirstInterstitialAd,
              delayInSecondsBeforeFirstInterstitialAd, delayInSecondsBeforeSessionFirstInterstitialAd,
              delayInSecondsBetweenInterstitialAds, maxGamesBetweenInterstitialAds,
              delayInSecondsBetweenRewardedVideoAndInterstitial, enableReplaceRewardedIfInterstitialCpmHigher,
              enableReplaceRewardedIfNotLoaded)
ENUM_NAMES(AdConditionState, FirstInterstitialReadyToShow, FirstInterstitialTooEarly,
           InterstitialTooEarlyAndNotEnoughGamesPlayed, EnoughGamesWerePlayed, RewardedVideoWasPlayedRecently,
           InterstitialReadyToShow, InterstitialWasPlayedRecently, Disabled)

static constexpr const char* tag = "AdDisplayConditions";
// Both outlive the program. Of the first only its presence counts, not its value; under another
// name, players who have seen interstitials would fall under the rules for the very first one
// again.
static const std::string everShown = "MorvikTevla.Interstitial.FirstAppLaunch",
                         timeInApp = "MorvikTevla.Interstitial.TimeSpentInAppAfterFirstLaunch";

InterstitialTimings InterstitialTimings::Current() {
  const auto& rules = RemoteTuning::Item<AdFrequencyConfiguration>();
  const int afterVideo = rules.delayInSecondsBetweenRewardedVideoAndInterstitial;
  return {.DelayBeforeFirstInterstitial = rules.delayInSecondsBeforeFirstInterstitialAd,
          .CumulativeDelayBeforeFirstInterstitial = rules.cumulativeDelayInSecondsBeforeFirstInterstitialAd,
          .DelayBeforeSessionFirstInterstitial = rules.delayInSecondsBeforeSessionFirstInterstitialAd,
          .DelayBetweenInterstitials = rules.delayInSecondsBetweenInterstitialAds,
          .MaxGamesBetweenInterstitials = rules.maxGamesBetweenInterstitialAds,
          .DelayBetweenRewardedVideoAndInterstitial =
              afterVideo == -1 ? DEFAULT_DELAY_IN_SECONDS_BETWEEN_REWARDED_VIDEO_AND_INTERSTITIAL : afterVideo};
}

AdDisplayConditions::AdDisplayConditions() : earlierTimeInApp_(Preferences::GetFloat(timeInApp)) {
  engine::AppEvents::Focus.Add(this, &AdDisplayConditions::SetFocus);
  engine::AppEvents::Pause.Add(this, &AdDisplayConditions::SetPause);
}

// The earlier part is read once and stays as it is, so saving the sum repeatedly counts nothing
// twice: with 100 s from before, leaving at 20 s saves 120, and at 50 s saves 150.
double AdDisplayConditions::TimeSpentInApp() const { return earlierTimeInApp_ + Clock::ForegroundTime(); }

void AdDisplayConditions::SetFocus(bool focused) {
  if (focused || Preferences::Has(everShown)) return;
  if (InterstitialTimings::Current().CumulativeDelayBeforeFirstInterstitial < 0) return;
  Preferences::Set(timeInApp, static_cast<float>(TimeSpentInApp()));
  // Written out now, since the system may end a program in the background without notice.
  Preferences::Save();
}

// Logs how long the game was in the background, unless an advert was the reason.
void AdDisplayConditions::SetPause(bool paused) {
  if (paused) {
    backgroundStart_ = TrustedTimeService::SecondsSinceBoot();
  } else if (const auto start = std::exchange(backgroundStart_, std::nullopt); start && !MorvikAds::IsShowing()) {
    AdsLog().InfoTag(tag, "{0} s in the background", std::lround(TrustedTimeService::SecondsSinceBoot() - *start));
  }
}

// The first rule that applies decides: a recent rewarded video, then the very first interstitial,
// then the first since the start, then the gap between two. Seconds left of 0 or less mean that
// the wait is over.
AdDisplayConditions::Found AdDisplayConditions::Check() const {
  using enum AdConditionState;
  const InterstitialTimings timings = InterstitialTimings::Current();
  const double now = Clock::ForegroundTime();
  const auto first = [](double left) {
    return Found{left > 0 ? FirstInterstitialTooEarly : FirstInterstitialReadyToShow, left};
  };

  const double afterVideo =
      lastRewardedVideo_ ? *lastRewardedVideo_ + timings.DelayBetweenRewardedVideoAndInterstitial - now : 0;
  if (afterVideo > 0) return {RewardedVideoWasPlayedRecently, afterVideo};

  const int sessionDelay = timings.DelayBeforeSessionFirstInterstitial;
  if (!Preferences::Has(everShown)) {
    const int cumulative = timings.CumulativeDelayBeforeFirstInterstitial, delay = timings.DelayBeforeFirstInterstitial;
    // Both waits must be over, so the longer one counts: 120 wanted with 100 played leaves 20, a
    // session delay of 30 at 5 s leaves 25, so 25 remain. A disabled session delay is negative
    // here and holds nothing up.
    if (cumulative >= 0) return first(std::max(cumulative - TimeSpentInApp(), sessionDelay - now));
    if (delay >= 0) return first(delay - now);
  }
  if (!lastInterstitial_ && sessionDelay >= 0) return first(sessionDelay - now);
  // Without an interstitial since the start, the gap is measured from the start itself, and games
  // played do not shorten it.
  const double left = lastInterstitial_.value_or(0) + timings.DelayBetweenInterstitials - now;
  if (!lastInterstitial_) return first(left);
  if (left <= 0) return {InterstitialReadyToShow, left};
  const int games = timings.MaxGamesBetweenInterstitials;
  // With a limit of 3 and 12 s left, the third game lets the interstitial through although `left`
  // stays 12.
  const bool hasPlayed = games >= 0 && gamesSinceLastInterstitial_ >= games;
  return {hasPlayed ? EnoughGamesWerePlayed : InterstitialTooEarlyAndNotEnoughGamesPlayed, left};
}

bool AdDisplayConditions::AreInterstitialConditionsMet(bool logs) const {
  using enum AdConditionState;
  const auto [state, left] = Check();
  if (logs) {
    AdsLog().InfoTag(tag, "Interstitial display conditions: {0}, {1} s remaining", base::NameOf(state),
                     std::max(std::lround(left), 0L));
  }
  // Goes by the state, as `left` can still be above 0 when enough games were played.
  return state == FirstInterstitialReadyToShow || state == EnoughGamesWerePlayed || state == InterstitialReadyToShow;
}

void AdDisplayConditions::OnInterstitialShown() {
  if (!Preferences::Has(everShown)) Preferences::Set(everShown, 0);
  gamesSinceLastInterstitial_ = 0;
  lastInterstitial_ = Clock::ForegroundTime();
}

void AdDisplayConditions::OnRewardedVideoCompleted() { lastRewardedVideo_ = Clock::ForegroundTime(); }

}  // namespace sdk
