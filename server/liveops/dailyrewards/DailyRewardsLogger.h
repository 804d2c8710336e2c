#pragma once
#include "sdk/core/LogCategory.h"

namespace server {

inline const sdk::LogCategory& DailyRewardsLog() {
  static sdk::LogCategory& log = *new sdk::LogCategory("DailyRewardsLogger.Service");
  return log;
}

}  // namespace server
