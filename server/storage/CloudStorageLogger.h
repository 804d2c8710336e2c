#pragma once
#include "sdk/core/LogCategory.h"

namespace server {

// Everything that the synced storage logs.
struct CloudStorageLogger {
  static sdk::LogCategory& Service() {
    static sdk::LogContext& context = *new sdk::LogContext("CloudStorageLogger");
    static sdk::LogCategory& service = context.GetOrCreateCategory("Service");
    return service;
  }
};

}  // namespace server
