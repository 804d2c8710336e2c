#pragma once
#include <functional>
#include <map>
#include <mutex>
#include <string>

#include "base/SharedTask.h"

namespace server {

// Lets callers that want the same thing at the same time share one task. Thread-safe.
class InFlightTaskGuard {
 public:
  // Returns the running task of this scope. If there is none, returns a new task, which calls `factory` later, never
  // within this call. `scope` names what the callers share, such as a user id. If the first caller's `lifetime` is
  // cancelled, the task continues, but later callers no longer join it.
  base::SharedTask<> RunOrJoin(const std::string& scope, base::CancellationToken lifetime,
                               std::function<base::SharedTask<>()> factory);
  void Reset();  // later callers do not join running tasks

 private:
  struct Flight {
    base::SharedTask<> task;
    base::CancellationToken lifetime;
  };
  std::mutex mutex_;
  std::map<std::string, Flight> flights_;
};

}  // namespace server
