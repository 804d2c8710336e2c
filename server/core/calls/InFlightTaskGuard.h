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
  // Joins the running task of this scope, such as a user id, or starts one after this call has returned. Once
  // `lifetime` is cancelled, nothing joins it any more; the task itself has its own token.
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
