#pragma once
#include "base/Event.h"

namespace debugger {

// The badges on the access button that show whether an advert is loaded. Each can be hidden; the choice is stored.
class AdsDebugManager {
 public:
  static bool IsInterstitialAdStateBadgeEnabled();
  static void SetInterstitialAdStateBadgeEnabled(bool enabled);
  static bool IsRewardedVideoAdStateBadgeEnabled();
  static void SetRewardedVideoAdStateBadgeEnabled(bool enabled);
  inline static base::Event<bool> InterstitialAdStateBadgeChanged, RewardedVideoAdStateBadgeChanged;
};

}  // namespace debugger
