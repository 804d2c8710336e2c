#pragma once
#include <functional>
#include <optional>

#include "base/SharedTask.h"

namespace server {

using CloudSaveDelay = std::function<base::SharedTask<>(std::int64_t milliseconds, base::CancellationToken token)>;

// Decides without the server when it takes too long. One wait at a time. Main thread.
class CloudSaveDecisionTimer {
 public:
  using Pending = std::function<bool()>;
  using Decide = std::function<base::SharedTask<>(base::CancellationToken token)>;
  explicit CloudSaveDecisionTimer(CloudSaveDelay delay = base::Delay) : delay_(std::move(delay)) {}
  ~CloudSaveDecisionTimer() { Cancel(); }
  CloudSaveDecisionTimer(const CloudSaveDecisionTimer&) = delete;
  CloudSaveDecisionTimer& operator=(const CloudSaveDecisionTimer&) = delete;

  void Arm(Pending pending, Decide decide, double timeoutSeconds, const base::CancellationToken& lifetime);  // anew
  void Cancel();

 private:
  const CloudSaveDelay delay_;
  std::optional<base::CancellationSource> timer_;
};

}  // namespace server
