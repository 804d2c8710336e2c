/*
 * Provides one shared log category, created on first use and never destroyed, so that it stays
 * usable during program exit.
 */
#pragma once
#include "sdk/core/LogCategory.h"

namespace server {

inline const sdk::LogCategory& GiftsLog() {
  static sdk::LogCategory& log = *new sdk::LogCategory("GiftsLogger.Service");
  return log;
}

}  // namespace server
