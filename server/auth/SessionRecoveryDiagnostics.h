#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <string>

#include "base/Record.h"

namespace server {

// How a recovery of the session got a new one, or why there is none.
enum class SessionRecoveryDebugPath { None, Refresh, DeviceAuthentication, Superseded, Failed, Skipped };
const base::EnumNames& NamesOf(SessionRecoveryDebugPath);

// How far the repetition of a rejected call has come.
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

// Remembers the latest recovery of the session, and the latest call that it was made for. The debug screen finds it in
// the service registry; nothing depends on it. From any thread.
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
  void Clear();  // what is under way is not heard any more

  // Each recovery and each repetition has a number; only what is told of the latest one counts.
  std::int64_t StartRecovery();
  void RecordOutcome(std::int64_t number, SessionRecoveryDebugPath path, const std::string& failure);
  void RecordFinished(std::int64_t number);  // shows the outcome
  void MarkDetached();                       // another session was installed: nobody waits for it any more
  // Whoever repeats the call tells the answer how far he has come.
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
