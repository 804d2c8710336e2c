#pragma once
#include "sdk/core/LogCategory.h"

namespace server {

inline const sdk::LogCategory& OffersLog() {
  static sdk::LogCategory& log = *new sdk::LogCategory("OffersLogger.Service");
  return log;
}

}  // namespace server
