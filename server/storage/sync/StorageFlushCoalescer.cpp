#include "server/storage/sync/StorageFlushCoalescer.h"

#include "sdk/core/AsyncExtensions.h"
#include "server/storage/CloudStorageLogger.h"

namespace server {

base::SharedTask<FlushResult> StorageFlushCoalescer::FlushDirtyNow() {
  base::SharedTask<FlushResult> first;
  {
    const std::lock_guard lock(mutex_);
    if (isTrailing_) {
      if (!next_) next_.emplace();
      return next_->Task();
    }
    isJoined_ = current_.has_value();
    if (isJoined_) return current_->Task();
    first = current_.emplace().Task();
  }
  sdk::Forget(RunAsync());
  return first;
}

static FlushResult Failed(const std::exception_ptr& error) {
  return {.Status = FlushStatus::Failed, .ErrorMessage = base::MessageOf(error), .Exception = error};
}

base::FreeTask<> StorageFlushCoalescer::RunAsync() {
  const auto chain = co_await base::Settled(RunChainAsync());
  if (!chain.Failure()) co_return;
  CloudStorageLogger::Service().Exception(chain.Failure(), "FlushDirtyNow chain faulted unexpectedly.");
  std::optional<Completion> current, next;
  {
    const std::lock_guard lock(mutex_);
    current = std::exchange(current_, {});
    next = std::exchange(next_, {});
    isJoined_ = isTrailing_ = false;
  }
  for (const auto& waiting : {current, next}) {
    if (waiting) waiting->TrySucceed(Failed(chain.Failure()));
  }
}

base::FreeTask<> StorageFlushCoalescer::RunChainAsync() {
  for (bool isWanted = true; isWanted;) {
    const FlushResult result = co_await FlushAloneAsync();
    std::optional<Completion> ended;
    {
      const std::lock_guard lock(mutex_);
      isTrailing_ = std::exchange(isJoined_, false);
      if (isTrailing_) continue;
      ended = std::exchange(current_, std::exchange(next_, {}));
      isWanted = current_.has_value();
    }
    ended->TrySucceed(result);
  }
}

base::FreeTask<FlushResult> StorageFlushCoalescer::FlushAloneAsync() {
  try {
    co_return co_await flushDirty_();
  } catch (...) {
    const std::exception_ptr error = std::current_exception();
    CloudStorageLogger::Service().Exception(
        error, "FlushDirtyNow failed (non-fatal); dirty flags kept for the next checkpoint.");
    co_return Failed(error);
  }
}

}  // namespace server
