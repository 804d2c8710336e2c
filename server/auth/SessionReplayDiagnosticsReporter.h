#pragma once
#include <functional>
#include <string>

#include "server/auth/SessionRecoveryDiagnostics.h"

namespace server {

// Tells whoever wants to know how far the repetition of one call has come. What he throws is logged, and the call goes
// on. From any thread.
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
  // Asked once for each repetition, by the call's full name; it may be missing, and so may its answer.
  using BeginReplayDebug = std::function<ReplayReport::Callback(const std::string& method)>;
  explicit SessionReplayDiagnosticsReporter(BeginReplayDebug begin) : begin_(std::move(begin)) {}
  ReplayReport Begin(const std::string& method) const;

 private:
  BeginReplayDebug begin_;
};

}  // namespace server
