#include "server/auth/SessionReplayDiagnosticsReporter.h"

#include "server/core/tracking/NakamaLogger.h"

namespace server {

void ReplayReport::Report(SessionReplayDebugResult result, const std::string& failure) const {
  try {
    if (callback_) callback_(result, failure);
  } catch (...) {
    NakamaLogger::Auth().Exception(std::current_exception(), "Session replay diagnostics callback threw");
  }
}

ReplayReport SessionReplayDiagnosticsReporter::Begin(const std::string& method) const {
  try {
    if (begin_) return ReplayReport(begin_(method));
  } catch (...) {
    NakamaLogger::Auth().Exception(std::current_exception(), "Starting session replay diagnostics threw");
  }
  return ReplayReport();
}

}  // namespace server
