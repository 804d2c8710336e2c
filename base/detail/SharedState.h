#pragma once
// Implements how shared tasks end and how waiting code continues. Callers include only base/SharedTask.h.
#include <atomic>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <utility>
#include <vector>

#include "base/Cancellation.h"
#include "base/FlowLocal.h"

namespace base::detail {

// The state that a task shares with all code that waits for it.
class SharedState : public std::enable_shared_from_this<SharedState> {
 public:
  enum class Status { Running, Succeeded, Failed, Cancelled };
  enum class GoOn { AtOnce, OnMain, Anywhere };
  struct Waiter {
    std::function<void()> call;
    GoOn where;
    std::uint64_t number = 0;
  };

  explicit SharedState(bool waitersRunLater) : waitersRunLater_(waitersRunLater) {}

  Status Now() const { return status_.load(std::memory_order_acquire); }
  bool HasEnded() const { return Now() != Status::Running; }
  const std::vector<std::exception_ptr>& Failures() const { return failures_; }  // call only after the task's end
  void ThrowFailure() const;

  // Ends the task. Returns false if it had already ended. Calls `store` to keep the result before others see the end.
  template <class Store>
  bool End(Status status, std::vector<std::exception_ptr> failures, Store store) {
    std::vector<Waiter> waiters;
    {
      const std::lock_guard lock(mutex_);
      if (HasEnded()) return false;
      store();
      failures_ = std::move(failures);
      status_.store(status, std::memory_order_release);
      waiters.swap(waiters_);
    }
    for (Waiter& waiter : waiters) GoOnWith(std::move(waiter));
    return true;
  }

  // Adds a callback for the end, and returns its number. Returns 0 if the task has ended: `call` is not called then.
  std::uint64_t Add(std::function<void()> call, GoOn where);
  void Remove(std::uint64_t waiter);

 private:
  void GoOnWith(Waiter waiter);

  const bool waitersRunLater_;
  std::atomic<Status> status_ = Status::Running;
  mutable std::mutex mutex_;
  std::vector<std::exception_ptr> failures_;
  std::vector<Waiter> waiters_;
  std::uint64_t last_ = 0;
};

struct Nothing {};
template <class T>
using Stored = std::conditional_t<std::is_void_v<T>, Nothing, T>;

template <class T>
class SharedResult : public SharedState {
 public:
  using SharedState::SharedState;
  std::optional<Stored<T>> value;
};

// Lets a coroutine wait for a shared task.
template <class T>
class SharedWait {
 public:
  SharedWait(std::shared_ptr<SharedResult<T>> state, SharedState::GoOn where)
      : state_(std::move(state)), where_(where) {}
  bool await_ready() const { return state_->HasEnded(); }
  bool await_suspend(std::coroutine_handle<> here) const {
    // After Add, another thread may continue `here` and destroy this object.
    const std::shared_ptr<SharedState> state = state_;
    return state->Add([here] { here.resume(); }, where_) != 0;
  }
  T await_resume() const {
    state_->ThrowFailure();
    if constexpr (!std::is_void_v<T>) return *state_->value;
  }

 private:
  const std::shared_ptr<SharedResult<T>> state_;
  const SharedState::GoOn where_;
};

template <class Awaitable>
decltype(auto) WaiterOf(Awaitable&& awaitable, bool isFree) {
  if constexpr (requires { awaitable.WaitFrom(isFree); }) {
    return awaitable.WaitFrom(isFree);
  } else {
    return std::forward<Awaitable>(awaitable);
  }
}

class SharedPromiseBase {
 public:
  // Wraps each wait: the task keeps its own flow-local values (base/FlowLocal.h), and the caller gets its values back.
  template <class Inner>
  class Wait {
   public:
    template <class Awaitable>
    Wait(SharedPromiseBase& task, Awaitable&& awaitable)
        : task_(task), inner_(WaiterOf(std::forward<Awaitable>(awaitable), task.isFree_)) {}
    bool await_ready() { return inner_.await_ready(); }

    template <class Promise>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> here) {
      flow_ = CurrentFlow();
      suspended_ = true;
      if (!std::exchange(task_.onCaller_, false)) return Suspend(here);
      // The first wait returns to the caller. `callers` is copied before Suspend, since the coroutine may then end and
      // destroy this object.
      const Flow callers = task_.callersFlow_;
      Suspend(here).resume();
      CurrentFlow() = callers;
      return std::noop_coroutine();
    }

    decltype(auto) await_resume() {
      if (suspended_) CurrentFlow() = std::move(flow_);
      return inner_.await_resume();
    }

   private:
    // Returns the coroutine that continues on this thread.
    template <class Promise>
    std::coroutine_handle<> Suspend(std::coroutine_handle<Promise> here) {
      using Answer = decltype(inner_.await_suspend(here));
      if constexpr (std::is_void_v<Answer>) {
        inner_.await_suspend(here);
        return std::noop_coroutine();
      } else if constexpr (std::is_same_v<Answer, bool>) {
        return inner_.await_suspend(here) ? std::coroutine_handle<>(std::noop_coroutine()) : here;
      } else {
        return inner_.await_suspend(here);
      }
    }

    SharedPromiseBase& task_;
    Inner inner_;
    Flow flow_;
    bool suspended_ = false;
  };

  template <class Awaitable>
  auto await_transform(Awaitable&& awaitable) {
    using Inner = decltype(WaiterOf(std::forward<Awaitable>(awaitable), isFree_));
    return Wait<Inner>(*this, std::forward<Awaitable>(awaitable));
  }

  std::suspend_never initial_suspend() const noexcept { return {}; }

 protected:
  // Restores the caller's flow-local values if the task ends before its first wait.
  void LeaveCaller() {
    if (onCaller_) CurrentFlow() = callersFlow_;
  }

  bool isFree_ = false;  // the task is a FreeTask

 private:
  Flow callersFlow_ = CurrentFlow();
  bool onCaller_ = true;  // the call that started the task has not returned yet
};

}  // namespace base::detail
