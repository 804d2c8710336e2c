#include "sdk/ads/AdDisplayConditions.h"

#include "engine/platform/AppEvents.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "sdk/facade/RemoteTuning.h"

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

static const std::string everShown = "MorvikTevla.Interstitial.FirstAppLaunch",
                         timeInApp = "MorvikTevla.Interstitial.TimeSpentInAppAfterFirstLaunch";

AdDisplayConditions::AdDisplayConditions() : earlierTimeInApp_(Preferences::GetFloat(timeInApp)) {
  engine::AppEvents::Focus.Add(this, &AdDisplayConditions::SetFocus);
}

double AdDisplayConditions::TimeSpentInApp() const { return earlierTimeInApp_ + Clock::RealTime(); }

void AdDisplayConditions::SetFocus(bool focused) {
  if (focused || Preferences::Has(everShown)) return;
  if (RemoteTuning::Item<AdFrequencyConfiguration>().cumulativeDelayInSecondsBeforeFirstInterstitialAd < 0) return;
  Preferences::Set(timeInApp, static_cast<float>(TimeSpentInApp()));
  Preferences::Save();
}

AdConditionState AdDisplayConditions::State() const {
  using enum AdConditionState;
  const auto rules = RemoteTuning::Item<AdFrequencyConfiguration>();
  const double now = Clock::RealTime();
  const auto firstAfter = [&](int delay) {
    return now < delay ? FirstInterstitialTooEarly : FirstInterstitialReadyToShow;
  };

  int afterVideo = rules.delayInSecondsBetweenRewardedVideoAndInterstitial;
  if (afterVideo == -1) afterVideo = 5;
  if (lastRewardedVideo_ && now - *lastRewardedVideo_ < afterVideo) return RewardedVideoWasPlayedRecently;

  const int sessionDelay = rules.delayInSecondsBeforeSessionFirstInterstitialAd;
  if (!Preferences::Has(everShown)) {
    const int cumulative = rules.cumulativeDelayInSecondsBeforeFirstInterstitialAd;
    if (cumulative >= 0) {
      if (TimeSpentInApp() < cumulative) return FirstInterstitialTooEarly;
      return firstAfter(sessionDelay);
    }
    if (rules.delayInSecondsBeforeFirstInterstitialAd >= 0)
      return firstAfter(rules.delayInSecondsBeforeFirstInterstitialAd);
  }
  if (!lastInterstitial_ && sessionDelay >= 0) return firstAfter(sessionDelay);
  if (now - lastInterstitial_.value_or(0) >= rules.delayInSecondsBetweenInterstitialAds) {
    return lastInterstitial_ ? InterstitialReadyToShow : FirstInterstitialReadyToShow;
  }
  if (!lastInterstitial_) return FirstInterstitialTooEarly;
  const int games = rules.maxGamesBetweenInterstitialAds;
  return games >= 0 && gamesSinceLastInterstitial_ >= games ? EnoughGamesWerePlayed
                                                            : InterstitialTooEarlyAndNotEnoughGamesPlayed;
}

bool AdDisplayConditions::AreInterstitialConditionsMet() const {
  using enum AdConditionState;
  const AdConditionState state = State();
  return state == FirstInterstitialReadyToShow || state == EnoughGamesWerePlayed || state == InterstitialReadyToShow;
}

void AdDisplayConditions::OnInterstitialShown() {
  if (!Preferences::Has(everShown)) Preferences::Set(everShown, 0);
  gamesSinceLastInterstitial_ = 0;
  lastInterstitial_ = Clock::RealTime();
}

void AdDisplayConditions::OnRewardedVideoCompleted() { lastRewardedVideo_ = Clock::RealTime(); }

}  // namespace sdk
