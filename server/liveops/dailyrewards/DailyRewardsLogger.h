#pragma once
#include "sdk/core/LogCategory.h"

namespace server {

inline const sdk::LogCategory& DailyRewardsLog() {
  static sdk::LogCategory& log = *new sdk::LogCategory("DailyRewardsLogger.Service");
  return log;
}

inline const sdk::LogCategory& DailyRewardsClaimsLog() {  // for claims that are reported to the game late
  static sdk::LogCategory& log = *new sdk::LogCategory("DailyRewardsLogger.Claims");
  return log;
}

}  // namespace server
