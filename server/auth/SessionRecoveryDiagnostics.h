#pragma once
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
class SessionRecoveryDiagnostics {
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

  // Each start gives a number for what is told later; only the latest one counts.
  int StartRecovery();
  void FinishRecovery(int number, SessionRecoveryDebugPath path, const std::string& failure);
  int StartReplay(const std::string& method);
  void NoteReplay(int number, SessionReplayDebugResult result, const std::string& failure = "");

 private:
  mutable std::mutex mutex_;
  Record record_;
  int recovery_ = 0, replay_ = 0;
};

}  // namespace server
