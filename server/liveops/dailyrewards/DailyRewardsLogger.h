#pragma once
#include "sdk/core/LogCategory.h"

namespace server {

inline const sdk::LogCategory& DailyRewardsLog() {
  static sdk::LogContext& context = *new sdk::LogContext("DailyRewardsLogger");
  return context.GetOrCreateCategory("Service");
}

}  // namespace server
