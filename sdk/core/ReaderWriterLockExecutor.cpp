#include "sdk/core/ReaderWriterLockExecutor.h"

#include "base/Text.h"
#include "sdk/core/CancelLogged.h"

namespace sdk {

ReaderWriterLockExecutor::ReaderWriterLockExecutor(std::string serviceName, bool detectReentrance)
    : state_(std::make_shared<State>(base::GivenText(std::move(serviceName), "serviceName"), detectReentrance)) {}

void ReaderWriterLockExecutor::State::Enter() {
  if (detectReentrance && IsInside()) {
    throw ReentrantLockException("Reentrant call detected on '" + name +
                                 "'. Nested Execute calls within a lock operation are not supported.");
  }
  const std::lock_guard lock(mutex);
  if (shutDown) throw base::InvalidOperation(name + " is shutting down. All further tasks are rejected.");
  ++operations;
}

void ReaderWriterLockExecutor::State::Leave() {
  bool last = false;
  {
    const std::lock_guard lock(mutex);
    last = --operations == 0 && shutDown;
  }
  if (last) drained.TrySucceed();
}

// A reader holds the write lock only while it enters, so it queues behind a waiting writer.
base::FreeTask<> ReaderWriterLockExecutor::State::TakeLock(base::CancellationToken token, bool writes) {
  co_await writeLock.Enter(token);
  base::SharedTask<> gone;
  {
    const std::lock_guard lock(mutex);
    if (!writes) {
      ++readers;
    } else if (readers > 0) {
      gone = readersGone.emplace().Task();
    }
  }
  if (gone) co_await gone;
  if (!writes) writeLock.Leave();
}

void ReaderWriterLockExecutor::State::OpenLock(bool writes) {
  if (writes) return writeLock.Leave();
  const std::lock_guard lock(mutex);
  if (--readers == 0 && readersGone) {
    readersGone->TrySucceed();
    readersGone.reset();
  }
}

bool ReaderWriterLockExecutor::State::Close() {
  const std::lock_guard lock(mutex);
  if (operations == 0) drained.TrySucceed();
  return !std::exchange(shutDown, true);
}

void ReaderWriterLockExecutor::State::Cancel() {
  CancelLogged(shutdown, CoreLog(), "An operation's cancellation callback threw at the shutdown");
}

base::FreeTask<> ReaderWriterLockExecutor::ShutdownAsync(std::optional<std::int64_t> timeoutMs) {
  const std::shared_ptr<State> state = state_;
  const bool isFirst = state->Close();
  CoreLog().Info(isFirst ? "Shutdown initiated. Signaling cancellation..."
                         : "Shutdown already in progress. Joining wait...");
  if (isFirst) state->Cancel();
  if (!timeoutMs) co_return co_await state->drained.Task();
  if (co_await base::EndsWithin(state->drained.Task(), *timeoutMs)) co_return;
  const std::lock_guard lock(state->mutex);
  throw base::TimeoutError(
      base::Format("{0} shutdown timed out. Pending operations: {1}", state->name, state->operations));
}

ReaderWriterLockExecutor::~ReaderWriterLockExecutor() {
  if (state_->Close()) state_->Cancel();
}

void ReaderWriterLockExecutor::Dispose() {
  if (state_->disposed.exchange(true)) return;
  if (state_->Close()) state_->Cancel();
  state_->drained.Task().WaitHere(0.1);
}

}  // namespace sdk
