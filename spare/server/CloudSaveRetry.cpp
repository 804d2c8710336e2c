/*
 * Runs a callback after a growing delay. Schedule claims the single slot and starts WaitAsync,
 * which frees it after the wait.
 */
#include "spare/server/CloudSaveRetry.h"

#include <algorithm>

#include "sdk/core/AsyncExtensions.h"

namespace server {

void CloudSaveRetry::Schedule(std::function<bool()> stillNeeded, std::function<void()> retry,
                              const base::CancellationToken& token) {
  if (std::exchange(isPending_, true)) return;
  // Successive calls without a Reset wait 15, 30, 60, 120, 240 and then 300 seconds.
  delaySeconds_ = std::clamp(delaySeconds_ * 2, 15, 300);
  sdk::Forget(WaitAsync(std::move(stillNeeded), std::move(retry), token));
}

base::SharedTask<> CloudSaveRetry::WaitAsync(std::function<bool()> stillNeeded, std::function<void()> retry,
                                             base::CancellationToken token) {
  const auto waiting = co_await base::Settled(delay_(delaySeconds_ * std::int64_t{1000}, token));
  // Cleared before `retry` runs, since `retry` may call Schedule again.
  isPending_ = false;
  // The caller may have ended during the wait.
  if (waiting.HasSucceeded() && !token.IsCancelled() && stillNeeded()) retry();
}

}  // namespace server
