#pragma once
#include "base/SharedTask.h"

namespace sdk {

// Gives out the pauses between the tries of one piece of work: random, and longer each time. For one task at a time.
class BackOff {
 public:
  BackOff(int maxRetries, int baseDelayMs, int maxDelayMs);

  int RetryCount() const { return retryCount_; }
  int MaxRetries() const { return maxRetries_; }
  int LastDelayMs() const { return lastDelayMs_; }  // -1 before the first
  bool IsExhausted() const { return retryCount_ >= maxRetries_; }

  // Begins the next pause, which ends cancelled with the token; false, with -1, when there are no more tries.
  bool TryDelay(base::SharedTask<>& task, int& delayMs, base::CancellationToken token = {});
  // The next pause alone, or -1.
  int NextDelayMs();
  // For whoever counts his failures himself: 1 s, 2 s, 4 s and so on up to the most, of which half is random, so that
  // not all devices come back at the same moment. Or as many times the first pause.
  static std::int64_t PauseMs(int failures, double mostSeconds, double firstSeconds = 1);
  // Waits for the next pause; false at once when there are no more tries. Ends cancelled with the token.
  base::SharedTask<bool> TryDelayAsync(base::CancellationToken token = {});

 private:
  int maxRetries_, baseDelayMs_, maxDelayMs_, minDelayMs_;
  int retryCount_ = 0;
  int lastDelayMs_ = -1;
};

}  // namespace sdk
