#pragma once
#include "sdk/core/LogCategory.h"

namespace server {

inline const sdk::LogCategory& DailyRewardsLog() {
  static sdk::LogCategory& log = *new sdk::LogCategory("DailyRewardsLogger.Service");
  return log;
}

// For claims that OnGoalClaimed reports only at a later start, since the program had ended before.
inline const sdk::LogCategory& DailyRewardsClaimsLog() {
  static sdk::LogCategory& log = *new sdk::LogCategory("DailyRewardsLogger.Claims");
  return log;
}

}  // namespace server
