#pragma once
#include "sdk/core/LogCategory.h"

namespace server {

// The log category of the synced storage.
struct CloudStorageLogger {
  static sdk::LogCategory& Service() {
    static sdk::LogContext& context = *new sdk::LogContext("CloudStorageLogger");
    static sdk::LogCategory& service = context.GetOrCreateCategory("Service");
    return service;
  }
};

}  // namespace server
