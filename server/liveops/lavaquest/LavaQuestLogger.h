#pragma once
#include "base/Log.h"
#include "sdk/core/LogCategory.h"

namespace server {

inline const sdk::LogCategory& LavaQuestLog() {
  static sdk::LogCategory& log = *new sdk::LogCategory("LavaQuestLogger.Service");
  return log;
}

// Logs the steps of each synchronization with the server, regardless of the log's settings.
class LavaQuestRpcTrace {
 public:
  static void Log(const std::string& message) { base::LogInfo("[LAVAQUEST_RPC_TRACE] {}", message); }
};

}  // namespace server
