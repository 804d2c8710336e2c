#pragma once
#include "sdk/core/LogCategory.h"

namespace server {

inline const sdk::LogCategory& StreakTournamentLog() {
  static sdk::LogContext& context = *new sdk::LogContext("StreakTournamentLogger");
  return context.GetOrCreateCategory("Service");
}

}  // namespace server
