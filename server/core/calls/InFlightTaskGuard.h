#pragma once
#include <functional>
#include <map>
#include <mutex>
#include <string>

#include "base/SharedTask.h"

namespace server {

// Lets those who want the same thing at the same time share one piece of work. From any thread.
class InFlightTaskGuard {
 public:
  // Joins the work that is under way for this scope, such as a user id, or starts it after this call has returned.
  // Once `lifetime` is cancelled nobody joins any more; the work itself has its own token.
  base::SharedTask<> RunOrJoin(const std::string& scope, base::CancellationToken lifetime,
                               std::function<base::SharedTask<>()> factory);
  void Reset();  // nobody joins what is under way

 private:
  struct Flight {
    base::SharedTask<> task;
    base::CancellationToken lifetime;
  };
  std::mutex mutex_;
  std::map<std::string, Flight> flights_;
};

}  // namespace server
