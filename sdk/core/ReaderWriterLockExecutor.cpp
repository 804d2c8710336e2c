#include "sdk/core/ReaderWriterLockExecutor.h"

#include "base/Text.h"
#include "sdk/core/LogCategory.h"

namespace sdk {

void ReaderWriterLockExecutor::Enter() {
  if (detectReentrance_ && isInside_.Get()) {
    throw ReentrantLockException("Reentrant call detected on '" + name_ +
                                 "'. Nested Execute calls within a lock operation are not supported.");
  }
  const std::lock_guard lock(mutex_);
  if (shutDown_) throw base::InvalidOperation(name_ + " is shutting down. All further tasks are rejected.");
  ++operations_;
}

void ReaderWriterLockExecutor::Leave() {
  const base::SharedCompletion<> drained = drained_;  // this object may go as soon as it has ended
  bool last = false;
  {
    const std::lock_guard lock(mutex_);
    last = --operations_ == 0 && shutDown_;
  }
  if (last) drained.TrySucceed();
}

// A reader holds the write lock only while it enters, so it queues behind a writer.
base::SharedTask<> ReaderWriterLockExecutor::TakeLock(base::CancellationToken token, bool writes) {
  co_await writeLock_.Enter(token).Anywhere();
  base::SharedTask<> readersGone;
  {
    const std::lock_guard lock(mutex_);
    if (!writes) {
      ++readers_;
    } else if (readers_ > 0) {
      readersGone = readersGone_.emplace().Task();
    }
  }
  if (readersGone) co_await readersGone.Anywhere();
  if (!writes) writeLock_.Leave();
}

void ReaderWriterLockExecutor::OpenLock(bool writes) {
  if (writes) return writeLock_.Leave();
  const std::lock_guard lock(mutex_);
  if (--readers_ == 0 && readersGone_) {
    readersGone_->TrySucceed();
    readersGone_.reset();
  }
}

base::SharedTask<> ReaderWriterLockExecutor::ShutdownAsync(std::optional<std::int64_t> timeoutMs) {
  bool first = false;
  {
    const std::lock_guard lock(mutex_);
    first = !std::exchange(shutDown_, true);
    if (operations_ == 0) drained_.TrySucceed();
  }
  CoreLog().Info(first ? "Shutdown initiated. Signaling cancellation..."
                       : "Shutdown already in progress. Joining wait...");
  if (first) shutdown_.Cancel();
  if (!timeoutMs) co_return co_await drained_.Task();
  if (co_await base::EndsWithin(drained_.Task(), *timeoutMs)) co_return;
  const std::lock_guard lock(mutex_);
  throw base::TimeoutError(base::Format("{0} shutdown timed out. Pending operations: {1}", name_, operations_));
}

}  // namespace sdk
