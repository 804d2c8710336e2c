#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <string>

#include "base/Record.h"

namespace server {

// How a recovery has got a new session, or why it has not.
enum class SessionRecoveryDebugPath { None, Refresh, DeviceAuthentication, Superseded, Failed, Skipped };
const base::EnumNames& NamesOf(SessionRecoveryDebugPath);

// The progress of repeating a rejected call.
enum class SessionReplayDebugResult {
  None,
  WaitingForRecovery,
  Replaying,
  Succeeded,
  Failed,
  Skipped,
  Abandoned,
  RefusedIdentityMismatch
};
const base::EnumNames& NamesOf(SessionReplayDebugResult);

// Remembers the latest recovery of the session, and the latest call that was repeated after one. For the debug screen,
// which finds it in the service registry. Thread-safe.
class SessionRecoveryDiagnostics : public std::enable_shared_from_this<SessionRecoveryDiagnostics> {
 public:
  struct Record {
    bool IsRecovering = false;
    SessionRecoveryDebugPath LastPath = {};
    std::string LastFailure = {};
    std::string ReplayedMethod = {};
    SessionReplayDebugResult Replay = {};
    std::string ReplayFailure = {};
  };
  Record Latest() const;
  void Clear();  // later reports of running operations are ignored

  // Each recovery and each repeated call has a number. Only reports about the latest one are kept.
  std::int64_t StartRecovery();
  void RecordOutcome(std::int64_t number, SessionRecoveryDebugPath path, const std::string& failure);
  void RecordFinished(std::int64_t number);  // makes the outcome visible
  void MarkDetached();                       // sets `IsRecovering` to false; call when a new session is in use
  // Returns a callback that takes the progress of the repeated call.
  std::function<void(SessionReplayDebugResult result, const std::string& failure)> BeginReplay(
      const std::string& method);

 private:
  void NoteReplay(int number, SessionReplayDebugResult result, const std::string& failure);

  mutable std::mutex mutex_;
  Record record_;
  SessionRecoveryDebugPath pendingPath_ = {};
  std::string pendingFailure_;
  std::int64_t recovery_ = 0;
  int replay_ = 0;
};

}  // namespace server
