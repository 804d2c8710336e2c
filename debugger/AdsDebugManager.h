#pragma once
#include "base/Event.h"

namespace debugger {

// The badges on the access button that tell whether an advert is loaded. Each can be switched off, and stays so.
class AdsDebugManager {
 public:
  static bool IsInterstitialAdStateBadgeEnabled();
  static void SetInterstitialAdStateBadgeEnabled(bool enabled);
  static bool IsRewardedVideoAdStateBadgeEnabled();
  static void SetRewardedVideoAdStateBadgeEnabled(bool enabled);
  inline static base::Event<bool> InterstitialAdStateBadgeChanged, RewardedVideoAdStateBadgeChanged;
};

}  // namespace debugger
