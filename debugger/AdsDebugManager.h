#pragma once
#include "base/Event.h"

namespace debugger {

// The badges on the DebugAccessButton, which opens the debug screen. Each shows whether an advert is loaded. The tester
// can hide each badge; the choice is stored.
class AdsDebugManager {
 public:
  static bool IsInterstitialAdStateBadgeEnabled();
  static void SetInterstitialAdStateBadgeEnabled(bool enabled);
  static bool IsRewardedVideoAdStateBadgeEnabled();
  static void SetRewardedVideoAdStateBadgeEnabled(bool enabled);
  inline static base::Event<bool> InterstitialAdStateBadgeChanged, RewardedVideoAdStateBadgeChanged;
};

}  // namespace debugger
