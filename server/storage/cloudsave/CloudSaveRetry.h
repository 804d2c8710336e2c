#pragma once
#include "server/storage/cloudsave/CloudSaveDecisionTimer.h"

namespace server {

// Tries something again after 15 s, 30 s, 60 s and so on, up to five minutes. One wait at a time. Main thread.
class CloudSaveRetry : public std::enable_shared_from_this<CloudSaveRetry> {
 public:
  explicit CloudSaveRetry(CloudSaveDelay delay = base::Delay) : delay_(std::move(delay)) {}

  void Schedule(std::function<bool()> stillNeeded, std::function<void()> retry, const base::CancellationToken& token);
  void Reset() { delaySeconds_ = 0; }  // it has succeeded, or nobody wants it any more

 private:
  base::SharedTask<> WaitAsync(std::function<bool()> stillNeeded, std::function<void()> retry,
                               base::CancellationToken token);

  const CloudSaveDelay delay_;
  int delaySeconds_ = 0;
  bool isPending_ = false;
};

}  // namespace server
