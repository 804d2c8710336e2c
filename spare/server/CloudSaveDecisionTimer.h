#pragma once
#include <functional>
#include <optional>

#include "base/SharedTask.h"

namespace server {

using CloudSaveDelay = std::function<base::SharedTask<>(std::int64_t milliseconds, base::CancellationToken token)>;

// A time limit for a CloudSaveFacade, which decides whether to import the save that the game had before it used this
// storage. If the server has not answered by then, calls a function that decides without the server, such as one that
// calls DecideNowAsync. Waits for one decision at a time. Main thread only.
class CloudSaveDecisionTimer {
 public:
  using Pending = std::function<bool()>;
  using Decide = std::function<base::SharedTask<>(base::CancellationToken token)>;
  explicit CloudSaveDecisionTimer(CloudSaveDelay delay = base::Delay) : delay_(std::move(delay)) {}
  ~CloudSaveDecisionTimer() { Cancel(); }
  CloudSaveDecisionTimer(const CloudSaveDecisionTimer&) = delete;
  CloudSaveDecisionTimer& operator=(const CloudSaveDecisionTimer&) = delete;

  // Calls `decide` after the timeout if `pending` returns true then. Replaces an earlier wait.
  void Arm(Pending pending, Decide decide, double timeoutSeconds, const base::CancellationToken& lifetime);
  void Cancel();

 private:
  const CloudSaveDelay delay_;
  std::optional<base::CancellationSource> timer_;
};

}  // namespace server
