#pragma once
#include <source_location>

#include "base/SharedEvent.h"
#include "base/SharedTask.h"

namespace sdk {

// Lets a task run without waiting for it. Failures are only logged, in the core category with the place of the call.
void Forget(base::AnySharedTask task, std::source_location caller = std::source_location::current());

// Calls `success` with the task's result, or `error` with its failure, once the task has ended. If those throw, the
// returned task fails.
template <class T, class Success, class Failure>
base::SharedTask<> Then(base::SharedTask<T> task, Success success, Failure error) {
  co_await base::Settled(task);
  if (!task.HasSucceeded()) {
    error(task.Failure());
  } else if constexpr (std::is_void_v<T>) {
    success();
  } else {
    success(task.Result());
  }
}

// Runs `call`, keeps it until its task has ended, and ends like that task. Also fails if `call` throws or returns no
// task.
template <class Call>
auto InvokeAsync(Call call) -> decltype(base::FreeTask(call())) {
  const auto task = call();
  if (!task) throw base::InvalidOperation("The callback returned no task.");
  co_return co_await task;
}

// Ends when all tasks have ended, as base::AllOf does. If several have failed, waiting for it throws one
// AggregateError.
base::FreeTask<> AllTogether(std::vector<base::AnySharedTask> tasks);

// Calls every handler of an event, and ends when the returned tasks have ended. A handler that throws or returns no
// task does not stop the others. Fails with all failures.
template <class Answer, class... Args>
base::SharedTask<> InvokeAllAsync(const base::SharedEvent<Answer(Args...)>& event, std::type_identity_t<Args>... args) {
  std::vector<base::AnySharedTask> tasks;
  const auto handlers = std::make_shared<const decltype(event.Handlers())>(event.Handlers());
  for (const auto& handler : *handlers) {
    try {
      if constexpr (std::is_convertible_v<Answer, base::AnySharedTask>) {
        if (const base::AnySharedTask task = handler(args...)) tasks.push_back(task);
      } else {
        handler(args...);
      }
    } catch (...) {
      tasks.push_back(base::FailedTask(std::current_exception()));
    }
  }
  const base::SharedTask<> all = AllTogether(std::move(tasks));
  all.WhenEnded([handlers] {});  // the tasks may refer to the handlers until they end
  return all;
}

}  // namespace sdk
