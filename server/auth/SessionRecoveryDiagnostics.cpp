#include "server/auth/SessionRecoveryDiagnostics.h"

namespace server {
ENUM_NAMES(SessionRecoveryDebugPath, None, Refresh, DeviceAuthentication, Superseded, Failed, Skipped)
ENUM_NAMES(SessionReplayDebugResult, None, WaitingForRecovery, Replaying, Succeeded, Failed, Skipped, Abandoned,
           RefusedIdentityMismatch)

SessionRecoveryDiagnostics::Record SessionRecoveryDiagnostics::Latest() const {
  const std::lock_guard lock(mutex_);
  return record_;
}

void SessionRecoveryDiagnostics::Clear() {
  const std::lock_guard lock(mutex_);
  record_ = {};
  ++recovery_;
  ++replay_;
}

int SessionRecoveryDiagnostics::StartRecovery() {
  const std::lock_guard lock(mutex_);
  record_.IsRecovering = true;
  record_.LastPath = SessionRecoveryDebugPath::None;
  record_.LastFailure.clear();
  return ++recovery_;
}

void SessionRecoveryDiagnostics::FinishRecovery(int number, SessionRecoveryDebugPath path, const std::string& failure) {
  const std::lock_guard lock(mutex_);
  if (number != recovery_) return;
  record_.IsRecovering = false;
  record_.LastPath = path;
  record_.LastFailure = failure;
}

int SessionRecoveryDiagnostics::StartReplay(const std::string& method) {
  const std::lock_guard lock(mutex_);
  record_.ReplayedMethod = method;
  record_.Replay = SessionReplayDebugResult::None;
  record_.ReplayFailure.clear();
  return ++replay_;
}

void SessionRecoveryDiagnostics::NoteReplay(int number, SessionReplayDebugResult result, const std::string& failure) {
  const std::lock_guard lock(mutex_);
  if (number != replay_) return;
  record_.Replay = result;
  record_.ReplayFailure = failure;
}

}  // namespace server
