#pragma once
#include "sdk/core/LogCategory.h"

namespace server {

inline const sdk::LogCategory& BattlePassLog() {
  static sdk::LogCategory& log = *new sdk::LogCategory("BattlePassLogger.Service");
  return log;
}

}  // namespace server
