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

base::SharedTask<> StorageFlushCoalescer::RunAsync() {
  for (bool isWanted = true; isWanted;) {
    const FlushResult result = co_await FlushOnceAsync().Anywhere();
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

base::SharedTask<FlushResult> StorageFlushCoalescer::FlushOnceAsync() {
  try {
    co_return co_await flushDirty_().Anywhere();
  } catch (...) {
    const std::exception_ptr error = std::current_exception();
    const std::string message = "FlushDirtyNow failed (non-fatal); dirty flags kept for the next checkpoint.";
    if (base::As<base::Cancelled>(error)) {
      CloudStorageLogger::Service().Info("{} It was cancelled.", message);
    } else {
      CloudStorageLogger::Service().Exception(error, message);
    }
    co_return {.Status = FlushStatus::Failed, .ErrorMessage = base::MessageOf(error), .Exception = error};
  }
}

}  // namespace server
