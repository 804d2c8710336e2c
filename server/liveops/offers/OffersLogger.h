#pragma once
#include "sdk/core/LogCategory.h"

namespace server {

inline const sdk::LogCategory& OffersLog() {
  static sdk::LogContext& context = *new sdk::LogContext("OffersLogger");
  return context.GetOrCreateCategory("Service");
}

}  // namespace server
