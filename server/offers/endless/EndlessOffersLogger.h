#pragma once
#include "sdk/core/LogCategory.h"

namespace server {

inline const sdk::LogCategory& EndlessOffersLog() {
  static sdk::LogCategory& log = *new sdk::LogCategory("EndlessOffersLogger.Service");
  return log;
}

}  // namespace server
