#pragma once
#include <chrono>
#include <deque>
#include <functional>
#include <mutex>
#include <optional>
#include <vector>

#include "sdk/core/OstraLifecycleService.h"
#include "sdk/core/Result.h"

namespace sdk {

enum class MainThreadRunnerError { None, Faulted, Cancelled, Disposed };
const base::EnumNames& NamesOf(MainThreadRunnerError);

// Runs work from other threads on the main thread: a few milliseconds of work in each frame, and none while the game is
// in the background. Use base::MainThread for urgent work. Failures are logged. EvaluateAsync and RunAsync also return
// them.
class MainThreadRunner : public base::Referable, public Disposable {
 public:
  using Milliseconds = std::chrono::milliseconds;
  using Answer = Result<Done, MainThreadRunnerError>;

  static constexpr Milliseconds DefaultFrameBudget{4};

  explicit MainThreadRunner(const std::shared_ptr<OstraLifecycleService>& lifecycleService,
                            Milliseconds frameBudget = DefaultFrameBudget);
  ~MainThreadRunner() override { Dispose(); }
  void Dispose() override;  // queues no more work; waiting callers get Disposed

  static bool IsMainThread() { return base::MainThread::IsCurrent(); }
  Answer Post(std::function<void()> action, Milliseconds delay = {});

  // Runs the function at once if called on the main thread without a delay. Once the function has begun, its result is
  // returned, even if the token is cancelled.
  template <class Function>
  auto EvaluateAsync(Function function, Milliseconds delay = {}, base::CancellationToken token = {})
      -> base::SharedTask<Result<std::invoke_result_t<Function>, MainThreadRunnerError>>;
  base::SharedTask<Answer> RunAsync(std::function<void()> action, Milliseconds delay = {},
                                    base::CancellationToken token = {}) {
    if (!action) return base::FailedTask<Answer>(std::make_exception_ptr(base::ArgumentNullError("action")));
    return EvaluateAsync([action = std::move(action)] { return action(), Done(); }, delay, std::move(token));
  }

  // ---- for callers outside this game ----
  Answer PostOrRun(std::function<void()> action);  // if called on the main thread, runs the action at once

 private:
  struct Entry {
    double due;  // on the clock of base::Uptime
    std::function<void()> run;
    std::function<void()> drop;  // called in place of `run` if the runner was disposed
    base::CancellationToken token = {};
  };
  bool Enqueue(Entry entry, Milliseconds delay);
  void Update();
  template <class Function>
  static auto Invoke(const Function& function) -> decltype(Try(function, MainThreadRunnerError::Faulted)) {
    try {
      return Try(function, MainThreadRunnerError::Faulted).OnFailure([](const auto& error) {
        LogFailure(error.Exception());
      });
    } catch (...) {  // the function was cancelled
      LogFailure(std::current_exception());
      return Error(MainThreadRunnerError::Faulted, std::current_exception());
    }
  }
  static void LogFailure(const std::exception_ptr& error);

  const std::chrono::duration<double> budget_;
  std::mutex mutex_;
  std::deque<Entry> ready_;
  std::vector<Entry> delayed_;
  std::atomic<int> pending_ = 0;
  bool disposed_ = false;
};

template <class Function>
auto MainThreadRunner::EvaluateAsync(Function function, Milliseconds delay, base::CancellationToken token)
    -> base::SharedTask<Result<std::invoke_result_t<Function>, MainThreadRunnerError>> {
  using Answered = Result<std::invoke_result_t<Function>, MainThreadRunnerError>;
  if constexpr (requires { function.target_type(); }) {  // a std::function
    if (!function) return base::FailedTask<Answered>(std::make_exception_ptr(base::ArgumentNullError("func")));
  }
  const base::SharedCompletion<Answered> done;
  if (token.IsCancelled()) {
    done.TrySucceed(Answered(MainThreadRunnerError::Cancelled));
  } else if (base::MainThread::IsCurrent() && delay <= Milliseconds(0)) {
    done.TrySucceed(Invoke(function));
  } else {
    const auto registration = std::make_shared<std::optional<base::CancellationRegistration>>(
        token.OnCancelled([done] { done.TrySucceed(Answered(MainThreadRunnerError::Cancelled)); }));
    const auto run = [done, registration, function = std::move(function)] {
      registration->reset();
      if (!done.Task().HasEnded()) done.TrySucceed(Invoke(function));
    };
    const auto drop = [done] { done.TrySucceed(Answered(MainThreadRunnerError::Disposed)); };
    if (!Enqueue({{}, run, drop, token}, delay)) drop();
  }
  return done.Task();
}

}  // namespace sdk
