#pragma once
#include <coroutine>
#include <exception>
#include <functional>
#include <string>
#include <vector>

#include "base/Cancellation.h"
#include "base/MainThread.h"
#include "base/Routine.h"
#include "base/detail/SharedState.h"

// Tasks are asynchronous work that may use other threads: server calls, files, decoding. A task ends with a result,
// with an exception, or with the exception Cancelled.
//
//   SharedTask<Level> LoadLevel(std::string name) {
//     co_await OnWorker();                    // from here on a background thread
//     Level level = Parse(ReadFile(name));
//     co_await OnMainThread();
//     Show(level);
//     co_return level;
//   }
//
// The task starts when the function is called, and runs on the caller's thread to its first wait. Several callers may
// await the task, also routines of the game. Only a CancellationToken cancels the task: it continues when its callers
// have ended. Take parameters by value; `co_await` is not allowed in a catch block.
//
// The return type says where the function continues after a wait:
//   SharedTask<T>   on the main thread if the wait began there, otherwise on any thread
//   FreeTask<T>     on any thread. For functions that touch nothing of the main thread: they need no frame to continue
//
// A class whose methods are tasks derives publicly from std::enable_shared_from_this: each running task then keeps its
// object alive. The object may be destroyed on any thread.
namespace base {

// A task with any type of result. Copies refer to the same task, and compare equal.
class AnySharedTask {
 public:
  AnySharedTask() = default;  // no task: using or awaiting it throws ArgumentNullError
  explicit operator bool() const { return state_ != nullptr; }
  bool operator==(const AnySharedTask&) const = default;

  bool HasEnded() const { return Asked().HasEnded(); }  // succeeded, failed or cancelled
  bool HasSucceeded() const { return Asked().Now() == State::Status::Succeeded; }
  bool HasFailed() const { return Asked().Now() == State::Status::Failed; }
  bool WasCancelled() const { return Asked().Now() == State::Status::Cancelled; }

  // The exception that awaiting the task throws. Null while the task runs, and if it has succeeded. `Failures` returns
  // several exceptions for a task of AllOf: one for each failed task.
  std::exception_ptr Failure() const { return Failures().empty() ? nullptr : Failures().front(); }
  std::vector<std::exception_ptr> Failures() const;

  // Calls `call` once when the task ends, on any thread. Calls it immediately if the task has already ended.
  void WhenEnded(std::function<void()> call) const;
  // Blocks this thread until the task has ended, at most for `seconds`. Returns false if the task still runs. Do not
  // call it on the main thread.
  bool WaitHere(double seconds) const;

 protected:
  using State = detail::SharedState;
  explicit AnySharedTask(std::shared_ptr<State> state) : state_(std::move(state)) {}
  State& Asked() const { return state_ ? *state_ : ThrowNone(); }
  std::shared_ptr<State> state_;

 private:
  friend class TaskRace;
  [[noreturn]] static State& ThrowNone();
};

template <class T = void>
class [[nodiscard]] SharedTask : public AnySharedTask {
 public:
  SharedTask() = default;

  // Returns the result, or throws the task's exception. Call it only after the task has ended.
  T Result() const { return detail::SharedWait<T>(Typed(), State::GoOn::Anywhere).await_resume(); }

  class promise_type;

  // Lets the coroutine of another task await this one.
  detail::SharedWait<T> WaitFrom(bool isFree) const {
    return {Typed(), !isFree && MainThread::IsCurrent() ? State::GoOn::OnMain : State::GoOn::Anywhere};
  }
  // Lets a routine await the task: it checks once in each frame whether the task has ended.
  struct InRoutine {
    SharedTask task;
    bool await_ready() const { return task.HasEnded(); }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> here) const {
      here.promise().Outermost().wait = Until([seen = task] { return seen.HasEnded(); });
    }
    T await_resume() const { return task.Result(); }
  };

 private:
  template <class>
  friend class SharedCompletion;
  using Typed_ = detail::SharedResult<T>;
  explicit SharedTask(std::shared_ptr<Typed_> state) : AnySharedTask(std::move(state)) {}
  std::shared_ptr<Typed_> Typed() const {
    Asked();
    return std::static_pointer_cast<Typed_>(state_);
  }
};

template <class T = void>
class [[nodiscard]] FreeTask : public SharedTask<T> {
 public:
  FreeTask() = default;
  FreeTask(SharedTask<T> task) : SharedTask<T>(std::move(task)) {}  // for functions that are no coroutines

  class promise_type;
};

// Says when the code that awaits a task continues after a SharedCompletion has ended the task. RunLater: never inside
// the call that ends the task. RunInside: inside this call, unless the code must continue on another thread. Use
// RunInside only if the awaiting code must have run before the call returns, and hold no lock during the call.
enum class Waiters { RunLater, RunInside };

// A task that the caller ends by one of the Try functions. Only the first call ends the task and returns true. Copies
// refer to the same task.
template <class T = void>
class SharedCompletion {
 public:
  explicit SharedCompletion(Waiters waiters = Waiters::RunLater)
      : state_(std::make_shared<detail::SharedResult<T>>(waiters == Waiters::RunLater)) {}

  SharedTask<T> Task() const { return SharedTask<T>(state_); }

  bool TrySucceed(detail::Stored<T> value = {}) const {
    return state_->End(Status::Succeeded, {}, [&] { state_->value = std::move(value); });
  }
  bool TryFail(std::exception_ptr error) const { return TryFailAll({std::move(error)}); }
  template <std::derived_from<std::exception> Exception>
  bool TryFail(Exception error) const {
    return TryFail(std::make_exception_ptr(std::move(error)));
  }
  bool TryFailAll(std::vector<std::exception_ptr> errors) const {
    return state_->End(Status::Failed, std::move(errors), [] {});
  }
  bool TryCancel(CancellationToken token = {}) const {
    return TryCancelAs(std::make_exception_ptr(Cancelled(std::move(token))));
  }
  // The same with an exception derived from Cancelled.
  bool TryCancelAs(std::exception_ptr cancelled) const {
    return state_->End(Status::Cancelled, {std::move(cancelled)}, [] {});
  }
  // Cancels the task when `token` is cancelled, and then calls `then` if that has ended the task.
  void CancelWith(const CancellationToken& token, std::function<void()> then = nullptr) const;
  // Ends with the result or exception of `task`, which must have ended.
  bool TryEndAs(const SharedTask<T>& task) const;

 private:
  using Status = detail::SharedState::Status;
  explicit SharedCompletion(std::shared_ptr<detail::SharedResult<T>> state) : state_(std::move(state)) {}
  std::shared_ptr<detail::SharedResult<T>> state_;
};

// A task that has already failed with this error, or was cancelled if the error is a Cancelled. A function that returns
// a task but is no coroutine returns this for invalid arguments, so that the call itself never throws.
template <class T = void>
SharedTask<T> FailedTask(const std::exception_ptr& error) {
  const SharedCompletion<T> failed;
  if (As<Cancelled>(error)) {
    failed.TryCancelAs(error);
  } else {
    failed.TryFail(error);
  }
  return failed.Task();
}

// Ends when all tasks have ended. Fails with the first failure in the list. Is cancelled if no task has failed but one
// was cancelled. An empty AnySharedTask counts as failed.
SharedTask<> AllOf(std::vector<AnySharedTask> tasks);

template <class T>
class EndedTask : public SharedTask<T> {  // unlike a SharedTask, it may be ignored
 public:
  EndedTask() = default;
  explicit EndedTask(SharedTask<T> task) : SharedTask<T>(std::move(task)) {}
};

// Waits until the task has ended, and returns it. Never throws what the task throws. For callers that check the failure
// themselves and must wait again after it, since `co_await` is not allowed in a catch block:
//
//   const auto saving = co_await Settled(Save(profile));
//   if (saving.HasFailed()) co_await Repair(saving.Failure());
template <class T>
SharedTask<EndedTask<T>> Settled(SharedTask<T> task);
SharedTask<AnySharedTask> Settled(AnySharedTask task);

// Returns the first task that succeeds, fails or is cancelled. The other tasks continue.
SharedTask<AnySharedTask> FirstOf(std::vector<AnySharedTask> tasks);

// Waits on the clock of base::Uptime, which also runs in the background and while the screen rests. A negative time
// never passes. Is cancelled with the token.
SharedTask<> Delay(std::int64_t milliseconds, CancellationToken token = {});

// Waits until the task has ended, for at most `milliseconds`; a negative time is no limit. Returns false if the task
// still runs. The task continues in any case, also if the token cancels the wait.
FreeTask<bool> EndsWithin(AnySharedTask task, std::int64_t milliseconds, CancellationToken token = {});

// Waits for a task until the token is cancelled. The task continues in any case.
template <class T>
FreeTask<T> UnlessCancelled(SharedTask<T> task, CancellationToken token) {
  const AnySharedTask first = co_await FirstOf({task, Delay(-1, token)});
  if (first != task) throw Cancelled(token);
  co_return co_await task;
}

// Lets a task run that no caller awaits. If the task fails, logs its exception with `name`.
void Launch(std::string name, AnySharedTask task);

// Await one of these to continue on a background thread, or on the main thread: there immediately if the task is
// already there, otherwise in one of the next frames.
class OnWorker {
 public:
  bool await_ready() const { return false; }
  void await_suspend(std::coroutine_handle<> here) const;
  void await_resume() const {}
};
class OnMainThread {
 public:
  bool await_ready() const;
  void await_suspend(std::coroutine_handle<> here) const;
  void await_resume() const {}
};

// Lets the caller continue first: `co_await Yield()` returns in a later frame of the main thread, or on another thread.
class Yield {
 public:
  bool await_ready() const { return false; }
  void await_suspend(std::coroutine_handle<> here) const;
  void await_resume() const {}
};

// Advances the clock of tasks, and runs background work until none is left for now. Use it for runs that must repeat
// exactly: after the first call, background work runs only inside StepTasks, one action after another, and delays
// follow this clock.
void StepTasks(double seconds);
// Ends the effect of StepTasks: work runs on its own threads again, and delays take real time.
void ReleaseTasks();

// ---- how it works ----

template <class T>
class SharedPromise : public detail::SharedPromiseBase {
 public:
  SharedPromise() = default;
  // The compiler calls this with the object if the coroutine is a method, otherwise with its first argument. If a
  // shared_ptr owns that object, the task keeps it alive until the task has ended.
  template <class Owner, class... Values>
  explicit SharedPromise(Owner& owner, Values&...) {
    if constexpr (requires { owner.weak_from_this(); }) owner_ = owner.weak_from_this().lock();
  }

  struct End {
    bool await_ready() const noexcept { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> ended) const noexcept {
      // Destroys everything that the task holds before any waiting code continues.
      const SharedCompletion<T> completion = ended.promise().completion_;
      std::optional<detail::Stored<T>> result = std::move(ended.promise().result_);
      const std::exception_ptr failure = std::move(ended.promise().failure_);
      ended.destroy();
      if (!failure) {
        completion.TrySucceed(std::move(*result));
      } else if (As<Cancelled>(failure)) {
        completion.TryCancelAs(failure);
      } else {
        completion.TryFail(failure);
      }
    }
    void await_resume() const noexcept {}
  };

  SharedTask<T> get_return_object() { return completion_.Task(); }
  End final_suspend() noexcept {
    LeaveCaller();
    return {};
  }
  void unhandled_exception() { failure_ = std::current_exception(); }

 protected:
  SharedCompletion<T> completion_{Waiters::RunInside};
  std::optional<detail::Stored<T>> result_;
  std::exception_ptr failure_;

 private:
  std::shared_ptr<const void> owner_;
};

template <class T>
class SharedTask<T>::promise_type : public SharedPromise<T> {
 public:
  using SharedPromise<T>::SharedPromise;
  template <class U = T>
  void return_value(U&& value) {
    this->result_.emplace(std::forward<U>(value));
  }
};

template <>
class SharedTask<void>::promise_type : public SharedPromise<void> {
 public:
  using SharedPromise<void>::SharedPromise;
  void return_void() { result_.emplace(); }
};

template <class T>
class FreeTask<T>::promise_type : public SharedTask<T>::promise_type {
 public:
  using SharedTask<T>::promise_type::promise_type;
  FreeTask get_return_object() {
    this->isFree_ = true;
    return SharedTask<T>::promise_type::get_return_object();
  }
};

template <class T>
SharedTask<EndedTask<T>> Settled(SharedTask<T> task) {
  if (!task) return FailedTask<EndedTask<T>>(std::make_exception_ptr(ArgumentNullError("task")));
  const SharedCompletion<EndedTask<T>> settled(Waiters::RunInside);
  task.WhenEnded([settled, task] { settled.TrySucceed(EndedTask<T>(task)); });
  return settled.Task();
}

template <class T>
void SharedCompletion<T>::CancelWith(const CancellationToken& token, std::function<void()> then) const {
  if (!token.CanBeCancelled()) return;
  // The task owns the registration, which ends with it.
  auto registration = std::make_shared<CancellationRegistration>(
      token.OnCancelled([weak = std::weak_ptr(state_), token, then = std::move(then)] {
        const auto state = weak.lock();
        if (state && SharedCompletion(state).TryCancel(token) && then) then();
      }));
  Task().WhenEnded([registration = std::move(registration)]() mutable { registration.reset(); });
}

template <class T>
bool SharedCompletion<T>::TryEndAs(const SharedTask<T>& task) const {
  if (task.HasFailed()) return TryFailAll(task.Failures());
  if (task.WasCancelled()) return TryCancelAs(task.Failure());
  if constexpr (std::is_void_v<T>) {
    return TrySucceed();
  } else {
    return TrySucceed(task.Result());
  }
}

}  // namespace base
