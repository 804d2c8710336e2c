#pragma once
#include <functional>
#include <string>

#include "server/auth/SessionRecoveryDiagnostics.h"

namespace server {

// Reports the progress of one repeated call to a callback. What the callback throws is logged, and the call continues.
// Thread-safe.
class ReplayReport {
 public:
  using Callback = std::function<void(SessionReplayDebugResult result, const std::string& failure)>;
  explicit ReplayReport(Callback callback = nullptr) : callback_(std::move(callback)) {}
  void Report(SessionReplayDebugResult result, const std::string& failure = "") const;

 private:
  Callback callback_;
};

class SessionReplayDiagnosticsReporter {
 public:
  // Called once for each call that is to be repeated, with its full name. It may be null, and may return null.
  using BeginReplayDebug = std::function<ReplayReport::Callback(const std::string& method)>;
  explicit SessionReplayDiagnosticsReporter(BeginReplayDebug begin) : begin_(std::move(begin)) {}
  ReplayReport Begin(const std::string& method) const;

 private:
  BeginReplayDebug begin_;
};

}  // namespace server
