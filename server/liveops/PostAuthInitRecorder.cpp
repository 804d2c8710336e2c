/*
 * Numbers the runs and keeps one result per player, so that a late ending cannot replace a newer
 * one. RunAsync takes a number before it starts the work and records the ending under it; Forget
 * raises the limit up to which numbers are ignored. The lock is not held while the work runs.
 */
#include "server/liveops/PostAuthInitRecorder.h"

#include "base/Text.h"
#include "sdk/core/AsyncExtensions.h"

namespace server {
ENUM_NAMES(PostAuthInitStatus, Ready, NoActiveInstance, NotSynced, NotStarted, UserChanged, Cancelled, Failed)

std::string PostAuthInitResult::ToText() const {
  return Error ? base::Format("{0} ({1}): {2}", base::NameOf(Status), UserId, base::MessageOf(Error))
               : base::Format("{0} ({1})", base::NameOf(Status), UserId);
}

std::int64_t PostAuthInitRecorder::Begin() {
  const std::lock_guard lock(mutex_);
  return ++lastRun_;
}

base::FreeTask<> PostAuthInitRecorder::RunAsync(std::string userId,
                                                std::function<base::SharedTask<PostAuthInitStatus>()> run,
                                                base::CancellationToken runToken) {
  using enum PostAuthInitStatus;
  const std::int64_t mine = Begin();
  const auto running = co_await base::Settled(sdk::InvokeAsync(std::move(run)));
  if (running.HasSucceeded()) {
    Record(mine, {running.Result(), userId});
    co_return;
  }
  // A cancellation that `runToken` did not ask for is recorded as Failed, together with its error.
  const bool wasCancelled = running.WasCancelled() && runToken.IsCancelled();
  Record(mine, {wasCancelled ? Cancelled : Failed, userId, wasCancelled ? nullptr : running.Failure()});
  std::rethrow_exception(running.Failure());
}

void PostAuthInitRecorder::Record(std::int64_t run, PostAuthInitResult result) {
  const std::lock_guard lock(mutex_);
  if (run <= lastForgottenRun_) return;
  Entry& entry = byUser_[result.UserId];
  // Example: runs 3 and 4 are for one player and 4 ends first. When 3 ends, 4 < 3 is false, so the
  // result of 4 stays. A new entry has run 0 and accepts any run, as numbers start at 1.
  if (entry.run < run) entry = {std::move(result), run};
}

void PostAuthInitRecorder::Forget() {
  const std::lock_guard lock(mutex_);
  byUser_.clear();
  lastForgottenRun_ = lastRun_;
}

std::optional<PostAuthInitResult> PostAuthInitRecorder::ResultFor(const std::string& userId) const {
  const std::lock_guard lock(mutex_);
  const auto found = byUser_.find(userId);
  return found != byUser_.end() ? std::optional(found->second.result) : std::nullopt;
}

bool PostAuthInitRecorder::IsReadyFor(const std::string& userId) const {
  // ResultFor takes the lock itself, and `mutex_` is not recursive, so do not hold it here.
  const auto result = ResultFor(userId);
  return result && result->IsReady();
}

}  // namespace server
