/*
 * Keeps one record of the latest recovery and the latest repeated call, guarded by a mutex.
 * Starting either one raises its number, and reports with an older number are dropped. The outcome
 * of a recovery waits in the pending fields until the recovery is reported as finished.
 */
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
  // Raising the numbers cuts off running operations: if recovery 3 is running, the latest becomes
  // 4 and its reports no longer match.
  ++recovery_;
  ++replay_;
}

std::int64_t SessionRecoveryDiagnostics::StartRecovery() {
  const std::lock_guard lock(mutex_);
  record_.IsRecovering = true;
  // Both are reset, so a recovery that finishes without an outcome shows None, not the previous
  // result.
  record_.LastPath = pendingPath_ = SessionRecoveryDebugPath::None;
  record_.LastFailure.clear();
  pendingFailure_.clear();
  return ++recovery_;
}

void SessionRecoveryDiagnostics::RecordOutcome(std::int64_t number, SessionRecoveryDebugPath path,
                                               const std::string& failure) {
  const std::lock_guard lock(mutex_);
  if (number != recovery_) return;
  pendingPath_ = path;
  pendingFailure_ = failure;
}

void SessionRecoveryDiagnostics::RecordFinished(std::int64_t number) {
  const std::lock_guard lock(mutex_);
  if (number != recovery_) return;
  record_.IsRecovering = false;
  record_.LastPath = pendingPath_;
  record_.LastFailure = pendingFailure_;
}

void SessionRecoveryDiagnostics::MarkDetached() {
  const std::lock_guard lock(mutex_);
  // The number stays, so the running recovery can still publish its outcome.
  record_.IsRecovering = false;
}

std::function<void(SessionReplayDebugResult, const std::string&)> SessionRecoveryDiagnostics::BeginReplay(
    const std::string& method) {
  const std::lock_guard lock(mutex_);
  record_.ReplayedMethod = method;
  record_.Replay = SessionReplayDebugResult::None;
  record_.ReplayFailure.clear();
  // The callback shares ownership of this object, so it can be called late. This requires that a
  // shared_ptr owns the object.
  return [self = shared_from_this(), number = ++replay_](SessionReplayDebugResult result, const std::string& failure) {
    self->NoteReplay(number, result, failure);
  };
}

void SessionRecoveryDiagnostics::NoteReplay(int number, SessionReplayDebugResult result, const std::string& failure) {
  const std::lock_guard lock(mutex_);
  if (number != replay_) return;
  record_.Replay = result;
  record_.ReplayFailure = failure;
}

}  // namespace server
