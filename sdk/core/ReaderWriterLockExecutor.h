#pragma once
#include <functional>
#include <optional>
#include <string>

#include "base/FlowLocal.h"
#include "base/SharedSemaphore.h"
#include "base/Task.h"

namespace sdk {

struct ReentrantLockException : base::InvalidOperation {
  using InvalidOperation::InvalidOperation;
};

// Runs the operations of one service: reads side by side, each write alone and before the reads that came after it.
// From any thread. The executor must outlive its operations: await ShutdownAsync first.
//
//   co_await executor.ExecuteReadAsync([=](CancellationToken token) { return Load(user, token); }, token);
class ReaderWriterLockExecutor {
 public:
  // With `detectReentrance`, an operation that calls the executor again fails in place of waiting for ever.
  explicit ReaderWriterLockExecutor(std::string serviceName, bool detectReentrance = false)
      : name_(std::move(serviceName)), detectReentrance_(detectReentrance) {}

  // The action takes a token and gives a SharedTask. `onWorker`: it starts on a background thread.
  template <class Action>
  auto ExecuteReadAsync(Action action, base::CancellationToken token = {}, bool onWorker = false) {
    return Execute(std::move(action), std::move(token), onWorker, false);
  }
  template <class Action>
  auto ExecuteWriteAsync(Action action, base::CancellationToken token = {}, bool onWorker = false) {
    return Execute(std::move(action), std::move(token), onWorker, true);
  }

  // Accepts nothing more, cancels what runs and waits for its end; TimeoutError when that takes longer.
  base::SharedTask<> ShutdownAsync(std::optional<std::int64_t> timeoutMs = {});

 private:
  template <class Action>
  std::invoke_result_t<Action, base::CancellationToken> Execute(Action action, base::CancellationToken token,
                                                                bool onWorker, bool writes);
  void Enter();
  void Leave();
  base::SharedTask<> TakeLock(base::CancellationToken token, bool writes);
  void OpenLock(bool writes);

  const std::string name_;
  const bool detectReentrance_;
  base::FlowLocal<bool> isInside_;
  base::SharedSemaphore writeLock_{1};
  std::mutex mutex_;
  int readers_ = 0, operations_ = 0;
  bool shutDown_ = false;
  std::optional<base::SharedCompletion<>> readersGone_;  // while a writer waits for them
  base::CancellationSource shutdown_;
  base::SharedCompletion<> drained_;
};

template <class Action>
std::invoke_result_t<Action, base::CancellationToken> ReaderWriterLockExecutor::Execute(Action action,
                                                                                        base::CancellationToken token,
                                                                                        bool onWorker, bool writes) {
  Enter();
  const std::shared_ptr<void> inside(nullptr, [this](void*) { Leave(); });
  const base::CancellationSource linked({shutdown_.Token(), std::move(token)});
  co_await TakeLock(linked.Token(), writes).Anywhere();
  const std::shared_ptr<void> locked(nullptr, [this, writes](void*) { OpenLock(writes); });
  const auto scope = isInside_.Set(true);
  if (onWorker) co_await base::OnWorker();
  co_return co_await action(linked.Token()).Anywhere();
}

}  // namespace sdk
