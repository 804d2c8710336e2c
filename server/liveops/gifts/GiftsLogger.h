#pragma once
#include "sdk/core/LogCategory.h"

namespace server {

inline const sdk::LogCategory& GiftsLog() {
  static sdk::LogContext& context = *new sdk::LogContext("GiftsLogger");
  return context.GetOrCreateCategory("Service");
}

}  // namespace server
