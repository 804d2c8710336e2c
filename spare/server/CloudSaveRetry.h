#pragma once
#include "spare/server/CloudSaveDecisionTimer.h"

namespace server {

// Retries a failed step of the cloud save. The delay grows from 15 s to five minutes. Main thread only.
class CloudSaveRetry : public std::enable_shared_from_this<CloudSaveRetry> {
 public:
  explicit CloudSaveRetry(CloudSaveDelay delay = base::Delay) : delay_(std::move(delay)) {}

  // Calls `retry` after the next delay, unless `stillNeeded` returns false then. Does nothing if a retry is already
  // scheduled.
  void Schedule(std::function<bool()> stillNeeded, std::function<void()> retry, const base::CancellationToken& token);
  void Reset() { delaySeconds_ = 0; }  // call after a success, or if no retry is needed any more

 private:
  base::SharedTask<> WaitAsync(std::function<bool()> stillNeeded, std::function<void()> retry,
                               base::CancellationToken token);

  const CloudSaveDelay delay_;
  int delaySeconds_ = 0;
  bool isPending_ = false;
};

}  // namespace server
