/*
 * Waits in a detached coroutine and then runs a decision if one is still pending. Arm cancels the
 * earlier wait and starts a new one with its own token, which Cancel and the destructor cancel.
 */
#include "spare/server/CloudSaveDecisionTimer.h"

#include "sdk/core/AsyncExtensions.h"
#include "server/storage/CloudStorageLogger.h"

namespace server {
using base::CancellationToken;
using base::SharedTask;

static SharedTask<> DecideLater(CloudSaveDecisionTimer::Pending pending, CloudSaveDecisionTimer::Decide decide,
                                SharedTask<> waiting, CancellationToken token) {
  // Nobody awaits this task, so cancellation ends it quietly and other errors end in a warning.
  try {
    co_await waiting;
    if (!token.IsCancelled() && pending()) co_await decide(token);
  } catch (const base::Cancelled&) {
  } catch (...) {
    CloudStorageLogger::Service().Warn("CloudSave: decision after the timeout failed: {}",
                                       base::MessageOf(std::current_exception()));
  }
}

void CloudSaveDecisionTimer::Arm(Pending pending, Decide decide, double timeoutSeconds,
                                 const CancellationToken& lifetime) {
  Cancel();
  const CancellationToken token = timer_.emplace(std::initializer_list{lifetime}).Token();
  // 2.5 seconds become 2500; fractions of a millisecond are cut off.
  const auto milliseconds = static_cast<std::int64_t>(timeoutSeconds * 1000);
  sdk::Forget(DecideLater(std::move(pending), std::move(decide), delay_(milliseconds, token), token));
}

void CloudSaveDecisionTimer::Cancel() {
  if (timer_) timer_->Cancel();
  timer_.reset();
}

}  // namespace server
