#pragma once
#include <source_location>

#include "base/SharedEvent.h"
#include "base/SharedTask.h"

namespace sdk {

// Lets work go on without waiting for it. Its failures are logged in the core category, with the place of the call, and
// go no further.
void Forget(base::AnySharedTask task, std::source_location caller = std::source_location::current());

// Calls `success` with the task's result when it has ended, or `error` with its failure. What those throw fails the
// task that this answers.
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

// Calls it, and ends as the task that it answers, until which it is kept. What it throws at the call fails the task,
// too, and so does an answer without a task.
template <class Call>
std::invoke_result_t<Call&> InvokeAsync(Call call) {
  const auto task = call();
  if (!task) throw base::InvalidOperation("It returned no task.");
  co_return co_await task.Anywhere();
}

// Ends after all of them, as base::AllOf does. When several have failed, a wait for it throws one AggregateError.
base::SharedTask<> AllTogether(std::vector<base::AnySharedTask> tasks);

// Calls every handler of an event, and ends after the tasks with which they answer. One that throws or gives no task
// does not stop the others; the task fails with all failures.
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
  all.WhenEnded([handlers] {});  // their tasks may refer to them until then
  return all;
}

}  // namespace sdk
