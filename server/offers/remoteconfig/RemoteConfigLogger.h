/*
 * Shares one log category that is never destroyed, so late work can log.
 */
#pragma once
#include "sdk/core/LogCategory.h"

namespace server {

inline const sdk::LogCategory& RemoteConfigLog() {
  static sdk::LogCategory& log = *new sdk::LogCategory("RemoteConfigLogger.Service");
  return log;
}

}  // namespace server
