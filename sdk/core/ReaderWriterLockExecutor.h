#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "base/Errors.h"
#include "base/FlowLocal.h"
#include "base/SharedSemaphore.h"
#include "base/SharedTask.h"

namespace sdk {

struct ReentrantLockException : base::InvalidOperation {
  using InvalidOperation::InvalidOperation;
};

// Runs the operations of one service. Reads run in parallel; each write runs alone, and before reads that came after
// it. Thread-safe. Await ShutdownAsync before destroying the executor: the destructor cancels the operations that still
// run, but does not wait for them.
//
//   co_await executor.ExecuteReadAsync([=](CancellationToken token) { return Load(user, token); }, token);
class ReaderWriterLockExecutor {
 public:
  using ScopeFactory = std::function<std::shared_ptr<void>()>;

  // With `detectReentrance`, an operation that calls the executor again fails instead of waiting forever. Work that the
  // operation has started may call the executor once the operation has ended.
  explicit ReaderWriterLockExecutor(std::string serviceName, bool detectReentrance = false);
  ~ReaderWriterLockExecutor();
  ReaderWriterLockExecutor(const ReaderWriterLockExecutor&) = delete;
  ReaderWriterLockExecutor& operator=(const ReaderWriterLockExecutor&) = delete;

  // The action takes a token and returns a SharedTask. With `offloadToThreadPool` it starts on a background thread.
  template <class Action>
  auto ExecuteReadAsync(Action readAction, base::CancellationToken token = {}, bool offloadToThreadPool = false) {
    return Execute(state_, std::move(readAction), std::move(token), offloadToThreadPool, false, nullptr);
  }
  // Calls `scopeFactory` before the write waits for its turn, and keeps the result until the write has ended.
  template <class Action>
  auto ExecuteWriteAsync(Action writeAction, base::CancellationToken token = {}, bool offloadToThreadPool = false,
                         ScopeFactory scopeFactory = nullptr) {
    return Execute(state_, std::move(writeAction), std::move(token), offloadToThreadPool, true,
                   std::move(scopeFactory));
  }

  // True if the caller runs inside an operation. The caller must then not wait for work that needs the lock.
  bool IsInside() const { return state_->IsInside(); }

  // Accepts no more operations, cancels the running ones and waits for them. Fails with TimeoutError if that takes
  // longer than `timeoutMs`.
  base::FreeTask<> ShutdownAsync(std::optional<std::int64_t> timeoutMs = {});
  void Dispose();  // the same for callers that cannot await; blocks for a tenth of a second at most

 private:
  struct State {  // lives until the last operation has ended
    State(std::string serviceName, bool detects) : name(std::move(serviceName)), detectReentrance(detects) {}
    bool IsInside() const { return !operation.Get().expired(); }
    void Enter();
    void Leave();
    base::FreeTask<> TakeLock(base::CancellationToken token, bool writes);
    void OpenLock(bool writes);
    bool Close();  // accepts no more operations; false if already closed
    void Cancel();

    const std::string name;
    const bool detectReentrance;
    base::FlowLocal<std::weak_ptr<void>> operation;  // expires when the operation leaves the lock
    base::SharedSemaphore writeLock{1};
    std::mutex mutex;
    int readers = 0, operations = 0;
    bool shutDown = false;
    std::atomic<bool> disposed = false;
    std::optional<base::SharedCompletion<>> readersGone;  // set while a writer waits for the readers
    base::CancellationSource shutdown;
    base::SharedCompletion<> drained;
  };

  template <class Action>
  static auto Execute(std::shared_ptr<State> state, Action action, base::CancellationToken token, bool onWorker,
                      bool writes, ScopeFactory scopeFactory) -> decltype(base::FreeTask(action(token)));
  const std::shared_ptr<State> state_;
};

template <class Action>
auto ReaderWriterLockExecutor::Execute(std::shared_ptr<State> state, Action action, base::CancellationToken token,
                                       bool onWorker, bool writes, ScopeFactory scopeFactory)
    -> decltype(base::FreeTask(action(token))) {
  state->Enter();
  const std::shared_ptr<void> inside(nullptr, [state](void*) { state->Leave(); });
  const std::shared_ptr<void> scope = scopeFactory ? scopeFactory() : nullptr;
  const base::CancellationSource linked({state->shutdown.Token(), std::move(token)});
  co_await state->TakeLock(linked.Token(), writes);
  const std::shared_ptr<void> locked(nullptr, [state, writes](void*) { state->OpenLock(writes); });
  const auto flow = state->operation.Set(locked);
  if (onWorker) co_await base::OnWorker();
  co_return co_await action(linked.Token());
}

}  // namespace sdk
