#include "base/SharedTask.h"

#include <condition_variable>

#include "base/Log.h"
#include "base/detail/LongestWait.h"
#include "base/detail/Workers.h"

namespace base {

void detail::SharedState::ThrowFailure() const {
  if (!failures_.empty()) std::rethrow_exception(failures_.front());
}

std::uint64_t detail::SharedState::Add(std::function<void()> call, GoOn where) {
  const std::lock_guard lock(mutex_);
  if (HasEnded()) return 0;
  waiters_.push_back({std::move(call), where, ++last_});
  return last_;
}

void detail::SharedState::Remove(std::uint64_t waiter) {
  std::function<void()> removed;  // destroyed after the lock
  const std::lock_guard lock(mutex_);
  const auto found = std::ranges::find(waiters_, waiter, &Waiter::number);
  if (found == waiters_.end()) return;
  removed = std::move(found->call);
  waiters_.erase(found);
}

void detail::SharedState::GoOnWith(Waiter waiter) {
  static thread_local int depth = 0;
  const bool rightThread = waiter.where == GoOn::AtOnce || (waiter.where == GoOn::OnMain) == MainThread::IsCurrent();
  if (waitersRunLater_ || !rightThread || depth > 40) {
    auto later = [self = shared_from_this(), call = std::move(waiter.call)] { call(); };
    return waiter.where == GoOn::OnMain ? MainThread::Post(std::move(later)) : void(RunOnWorker(std::move(later)));
  }
  ++depth;
  const FlowScope scope(CurrentFlow());
  try {
    waiter.call();
  } catch (...) {
    LogException("a callback at the end of a task threw");
  }
  --depth;
}

detail::SharedState& AnySharedTask::ThrowNone() { throw ArgumentNullError("task"); }

std::vector<std::exception_ptr> AnySharedTask::Failures() const {
  return HasEnded() ? state_->Failures() : std::vector<std::exception_ptr>();
}

void AnySharedTask::WhenEnded(std::function<void()> call) const {
  if (Asked().Add(call, State::GoOn::AtOnce) == 0) call();
}

bool AnySharedTask::WaitHere(double seconds) const {
  struct Gate {
    std::mutex mutex;
    std::condition_variable changed;
    bool open = false;
  };
  const auto gate = std::make_shared<Gate>();
  WhenEnded([gate] {
    const std::lock_guard lock(gate->mutex);
    gate->open = true;
    gate->changed.notify_all();
  });
  std::unique_lock lock(gate->mutex);
  return gate->changed.wait_for(lock, detail::LongestWait(seconds), [&] { return gate->open; });
}

SharedTask<> AllOf(std::vector<AnySharedTask> tasks) {
  const SharedCompletion<> all(Waiters::RunInside);
  const auto finish = [all](const std::vector<AnySharedTask>& ended) {
    std::vector<std::exception_ptr> failures;
    std::exception_ptr cancelled;
    for (const AnySharedTask& task : ended) {
      for (const std::exception_ptr& error : task.Failures()) {
        if (task.HasFailed()) failures.push_back(error);
        if (task.WasCancelled() && !cancelled) cancelled = error;
      }
    }
    if (!failures.empty()) {
      all.TryFailAll(std::move(failures));
    } else if (cancelled) {
      all.TryCancel(As<Cancelled>(cancelled)->token);
    } else {
      all.TrySucceed();
    }
  };
  if (tasks.empty()) finish(tasks);
  for (AnySharedTask& task : tasks) {
    if (!task) task = FailedTask(std::make_exception_ptr(ArgumentNullError("tasks")));
  }
  const auto open = std::make_shared<std::atomic<std::size_t>>(tasks.size());
  const auto ended = std::make_shared<const std::vector<AnySharedTask>>(std::move(tasks));
  for (const AnySharedTask& task : *ended) {
    task.WhenEnded([open, ended, finish] {
      if (--*open == 0) finish(*ended);
    });
  }
  return all.Task();
}

SharedTask<AnySharedTask> Settled(AnySharedTask task) { return FirstOf({std::move(task)}); }

// The tasks hold only a weak pointer to the race, so that a race without a winner can be destroyed.
class TaskRace {
 public:
  static SharedTask<AnySharedTask> Run(const std::vector<AnySharedTask>& tasks) {
    if (tasks.empty() || std::ranges::count(tasks, AnySharedTask()) > 0) {
      return FailedTask<AnySharedTask>(std::make_exception_ptr(
          ArgumentError("The list must not be empty and must contain no null tasks.", "tasks")));
    }
    const SharedCompletion<AnySharedTask> first(Waiters::RunInside);
    std::vector<Runner> runners;
    for (const AnySharedTask& task : tasks) {
      const std::weak_ptr<detail::SharedState> weak = task.state_;
      const auto win = [first, weak] { first.TrySucceed(AnySharedTask(weak.lock())); };
      const std::uint64_t number = task.state_->Add(win, detail::SharedState::GoOn::AtOnce);
      if (number == 0) win();
      runners.push_back({weak, number});
    }
    first.Task().WhenEnded([runners = std::move(runners)] {
      for (const Runner& runner : runners) {
        if (const auto state = runner.state.lock()) state->Remove(runner.number);
      }
    });
    return first.Task();
  }

 private:
  struct Runner {
    std::weak_ptr<detail::SharedState> state;
    std::uint64_t number;
  };
};

SharedTask<AnySharedTask> FirstOf(std::vector<AnySharedTask> tasks) { return TaskRace::Run(tasks); }

SharedTask<> Delay(std::int64_t milliseconds, CancellationToken token) {
  const SharedCompletion<> passed;
  std::uint64_t timer = 0;
  if (milliseconds >= 0 && !token.IsCancelled()) {
    timer = detail::RunOnWorker([passed] { passed.TrySucceed(); }, static_cast<double>(milliseconds) / 1000);
  }
  passed.CancelWith(token, [timer] { detail::DropWork(timer); });
  return passed.Task();
}

FreeTask<bool> EndsWithin(AnySharedTask task, std::int64_t milliseconds, CancellationToken token) {
  const CancellationSource patience({token});
  co_await FirstOf({task, Delay(milliseconds, patience.Token())});
  patience.Cancel();
  const bool hasEnded = task.HasEnded();
  if (!hasEnded) token.ThrowIfCancelled();
  co_return hasEnded;
}

static void GoOn(std::coroutine_handle<> here, bool onMain) {
  const auto goOn = [here] { here.resume(); };
  onMain ? MainThread::Post(goOn) : void(detail::RunOnWorker(goOn));
}

void OnWorker::await_suspend(std::coroutine_handle<> here) const { GoOn(here, false); }
bool OnMainThread::await_ready() const { return MainThread::IsCurrent(); }
void OnMainThread::await_suspend(std::coroutine_handle<> here) const { GoOn(here, true); }
void Yield::await_suspend(std::coroutine_handle<> here) const { GoOn(here, MainThread::IsCurrent()); }

void Launch(std::string name, AnySharedTask task) {
  task.WhenEnded([name = std::move(name), task] {
    try {
      if (task.HasFailed()) std::rethrow_exception(task.Failure());
    } catch (...) {
      LogException(name);
    }
  });
}

void StepTasks(double seconds) { detail::StepWork(seconds); }
void ReleaseTasks() { detail::ReleaseWork(); }

}  // namespace base
