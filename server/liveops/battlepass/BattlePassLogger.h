#pragma once
#include "sdk/core/LogCategory.h"

namespace server {

inline const sdk::LogCategory& BattlePassLog() {
  static sdk::LogContext& context = *new sdk::LogContext("BattlePassLogger");
  return context.GetOrCreateCategory("Service");
}

}  // namespace server
