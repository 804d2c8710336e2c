#pragma once
#include "base/Event.h"

namespace debugger {

// The badges on the access button that tell whether an advert is loaded. Each can be switched off, and stays so.
class AdsDebugManager {
 public:
  enum class Badge { Interstitial, RewardedVideo };
  static bool IsBadgeEnabled(Badge badge);
  static void SetBadgeEnabled(Badge badge, bool enabled);
  inline static base::Event<Badge, bool> BadgeChanged;
};

}  // namespace debugger
