/*
 * Provides a log category whose context is never deleted, so logging still works during exit.
 */
#pragma once
#include "sdk/core/LogCategory.h"

namespace server {

inline const sdk::LogCategory& RemoteConfigLog() {
  static sdk::LogContext& context = *new sdk::LogContext("RemoteConfigLogger");
  return context.GetOrCreateCategory("Service");
}

}  // namespace server
