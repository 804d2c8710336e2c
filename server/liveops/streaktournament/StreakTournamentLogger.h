#pragma once
#include "sdk/core/LogCategory.h"

namespace server {

inline const sdk::LogCategory& StreakTournamentLog() {
  static sdk::LogCategory& log = *new sdk::LogCategory("StreakTournamentLogger.Service");
  return log;
}

}  // namespace server
