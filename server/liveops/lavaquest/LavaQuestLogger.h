#pragma once
#include "base/Log.h"
#include "sdk/core/LogCategory.h"

namespace server {

inline const sdk::LogCategory& LavaQuestLog() {
  static sdk::LogCategory& log = *new sdk::LogCategory("LavaQuestLogger.Service");
  return log;
}

// What is asked of the server, whatever the log is set to leave out.
class LavaQuestRpcTrace {
 public:
  static void Log(const std::string& message) { base::LogInfo("[LAVAQUEST_RPC_TRACE] {}", message); }
};

}  // namespace server
