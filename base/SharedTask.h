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

// Asynchronous work for the SDK and the server client. Unlike a Task it starts at once, many may wait for it, and it is
// cancelled only by its token:
//
//   SharedTask<Session> Refresh(std::string user, CancellationToken token) {
//     const Reply reply = co_await Ask(user, token);    // goes on on the main thread when it was there before
//     co_await Write(reply).Anywhere();                 // goes on on any thread
//     co_return Session(reply);
//   }
//
// It runs on its caller's thread to its first wait. It ends with a result, with an exception, or cancelled, which is
// the exception Cancelled. Its parameters are taken by value, and `co_await` cannot stand in a catch block. Waiting
// for a task in a routine of the game works as with a Task, except that the routine's end does not cancel it.
//
// Nobody owns a task, so whoever has methods that are tasks derives from std::enable_shared_from_this (publicly, and
// once): each of them keeps its object until it has ended. The object may then go on any thread.
namespace base {

// A task whose result does not matter. Copies are the same task; tasks are equal when they are the same.
class AnySharedTask {
 public:
  AnySharedTask() = default;  // no task: whoever asks it or waits for it gets an ArgumentNullError
  explicit operator bool() const { return state_ != nullptr; }
  bool operator==(const AnySharedTask&) const = default;

  bool HasEnded() const { return Asked().HasEnded(); }  // in any of the three ways
  bool HasSucceeded() const { return Asked().Now() == State::Status::Succeeded; }
  bool HasFailed() const { return Asked().Now() == State::Status::Failed; }
  bool WasCancelled() const { return Asked().Now() == State::Status::Cancelled; }

  // What a wait for it throws; none while it runs and when it has succeeded. AllOf has all failures of its tasks.
  std::exception_ptr Failure() const { return Failures().empty() ? nullptr : Failures().front(); }
  std::vector<std::exception_ptr> Failures() const;

  // Calls back once on the thread that ends the task; at once when it has ended.
  void WhenEnded(std::function<void()> call) const;
  // Blocks this thread until the task has ended; false when that takes longer. Never on the main thread.
  bool WaitHere(double seconds) const;

 protected:
  using State = detail::SharedState;
  explicit AnySharedTask(std::shared_ptr<State> state) : state_(std::move(state)) {}
  static State::GoOn Here() { return MainThread::IsCurrent() ? State::GoOn::OnMain : State::GoOn::Anywhere; }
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

  detail::SharedWait<T> operator co_await() const { return {Typed(), Here()}; }
  detail::SharedWait<T> Anywhere() const { return {Typed(), State::GoOn::Anywhere}; }

  // The result of a task that has ended; throws what a wait would throw.
  T Result() const { return detail::SharedWait<T>(Typed(), State::GoOn::Anywhere).await_resume(); }

  class promise_type;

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

// Where those who wait for a completion's task go on: on threads of their own, or inside the call that ends it. The
// second is for those who must have heard of it before that call returns; never end one with a lock held.
enum class Waiters { RunLater, RunInside };

// A task that is ended by hand, once. Each call answers whether it was the one. Copies are the same.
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
  // The same with a Cancelled that has more to say.
  bool TryCancelAs(std::exception_ptr cancelled) const {
    return state_->End(Status::Cancelled, {std::move(cancelled)}, [] {});
  }
  // Cancels the task with the token; `then` is called when that ended it. Forgotten when nobody knows the task any
  // more.
  void CancelWith(const CancellationToken& token, std::function<void()> then = nullptr) const;
  // Ends as this task did, which must have ended.
  bool TryEndAs(const SharedTask<T>& task) const;

 private:
  using Status = detail::SharedState::Status;
  explicit SharedCompletion(std::shared_ptr<detail::SharedResult<T>> state) : state_(std::move(state)) {}
  std::shared_ptr<detail::SharedResult<T>> state_;
};

// A task that has failed already, or was cancelled if the error is a Cancelled. A function that answers a task and is
// no coroutine refuses its arguments with it: who calls it need not expect an exception at the call.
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

// Ends after all of them. Fails with the first failure in the list, or is cancelled when no task failed but one was
// cancelled. One that is no task counts as failed.
SharedTask<> AllOf(std::vector<AnySharedTask> tasks);

// Ends when the task has ended, and never fails: for whoever looks at the failure himself and must wait for more, since
// `co_await` cannot stand in a catch block.
SharedTask<> Settled(AnySharedTask task);

// Gives the first that ends, however it ends. Nobody hears of the others.
SharedTask<AnySharedTask> FirstOf(std::vector<AnySharedTask> tasks);

// Real time; a negative one never passes. Ends cancelled with the token.
SharedTask<> Delay(std::int64_t milliseconds, CancellationToken token = {});

// Waits for a task so long at the most, as Delay does, and answers whether it has ended, however. The task itself goes
// on, also when the token ends the wait.
SharedTask<bool> EndsWithin(AnySharedTask task, std::int64_t milliseconds, CancellationToken token = {});

// Waits for a task only as long as the token allows. The task itself goes on.
template <class T>
SharedTask<T> UnlessCancelled(SharedTask<T> task, CancellationToken token) {
  const AnySharedTask first = co_await FirstOf({task, Delay(-1, token)}).Anywhere();
  if (first != task) throw Cancelled(token);
  co_return co_await task.Anywhere();
}

// Lets the caller go on first: `co_await Yield()` returns in a later frame of the main thread, or on any other thread.
class Yield {
 public:
  bool await_ready() const { return false; }
  void await_suspend(std::coroutine_handle<> here) const;
  void await_resume() const {}
};

// ---- how it works ----

template <class T>
class SharedPromise : public detail::SharedPromiseBase {
 public:
  SharedPromise() = default;
  // A method of a shared object keeps the object until it has ended.
  template <class Owner, class... Values>
    requires requires(Owner& owner) { owner.weak_from_this(); }
  explicit SharedPromise(Owner& owner, Values&...) : owner_(owner.weak_from_this().lock()) {}

  struct End {
    bool await_ready() const noexcept { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> ended) const noexcept {
      // Everything that the task holds goes before anybody hears of its end.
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
void SharedCompletion<T>::CancelWith(const CancellationToken& token, std::function<void()> then) const {
  if (!token.CanBeCancelled()) return;
  // The task holds the registration, so that it goes with the task.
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
