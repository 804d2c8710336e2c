#pragma once
#include <optional>

#include "base/Record.h"
#include "base/Ref.h"

namespace sdk {

// Limits how often interstitials are shown: full-screen adverts that the player has not asked for. Delays are in
// seconds. After `maxGamesBetweenInterstitialAds` games, an interstitial may come before the delay since the last one
// is over. A negative value disables a rule, except for -1 as the delay after a rewarded video, see
// InterstitialTimings. The remote tuning can change these values.
struct AdFrequencyConfiguration {
  // Before the player's very first interstitial: the total play time since the installation or, if that rule is
  // disabled, the time since the game was started.
  int cumulativeDelayInSecondsBeforeFirstInterstitialAd = -1;
  int delayInSecondsBeforeFirstInterstitialAd = 30;
  int delayInSecondsBeforeSessionFirstInterstitialAd = -1;  // since each start of the game
  int delayInSecondsBetweenInterstitialAds = 30;
  int maxGamesBetweenInterstitialAds = 3;
  int delayInSecondsBetweenRewardedVideoAndInterstitial = 5;
  bool enableReplaceRewardedIfInterstitialCpmHigher = false;
  bool enableReplaceRewardedIfNotLoaded = false;
  static const base::Record& Fields();
};

// The present values of AdFrequencyConfiguration, which may change while the game runs.
struct InterstitialTimings {
  // Used if the configuration says -1.
  static constexpr int DEFAULT_DELAY_IN_SECONDS_BETWEEN_REWARDED_VIDEO_AND_INTERSTITIAL = 5;
  int DelayBeforeFirstInterstitial, CumulativeDelayBeforeFirstInterstitial, DelayBeforeSessionFirstInterstitial;
  int DelayBetweenInterstitials, MaxGamesBetweenInterstitials, DelayBetweenRewardedVideoAndInterstitial;
  static InterstitialTimings Current();
};

enum class AdConditionState {
  FirstInterstitialReadyToShow,
  FirstInterstitialTooEarly,
  InterstitialTooEarlyAndNotEnoughGamesPlayed,
  EnoughGamesWerePlayed,
  RewardedVideoWasPlayedRecently,
  InterstitialReadyToShow,
  InterstitialWasPlayedRecently,
  Disabled
};
const base::EnumNames& NamesOf(AdConditionState);

// Decides when the next interstitial may be shown. Main thread only.
class AdDisplayConditions : public base::Referable {
 public:
  AdDisplayConditions();
  AdConditionState State() const { return Check().state; }
  bool AreInterstitialConditionsMet(bool logs = true) const;  // pass false when asking repeatedly

  void OnInterstitialShown();
  void OnRewardedVideoCompleted();
  void OnGamePlayed() { ++gamesSinceLastInterstitial_; }

 private:
  struct Found {
    AdConditionState state;
    double secondsLeft = 0;
  };
  Found Check() const;
  void SetFocus(bool focused);
  void SetPause(bool paused);
  double TimeSpentInApp() const;

  int gamesSinceLastInterstitial_ = 0;
  std::optional<double> lastInterstitial_;  // empty: none since the program started
  std::optional<double> lastRewardedVideo_;
  float earlierTimeInApp_ = 0;
  std::optional<double> backgroundStart_;
};

}  // namespace sdk
