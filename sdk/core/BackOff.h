#pragma once
#include "base/SharedTask.h"

namespace sdk {

// Provides the pauses between attempts of one operation. Each pause is random, up to a limit that doubles each time.
// For one task at a time.
class BackOff {
 public:
  BackOff(int maxRetries, int baseDelayMs, int maxDelayMs);

  int RetryCount() const { return retryCount_; }
  int MaxRetries() const { return maxRetries_; }
  int LastDelayMs() const { return lastDelayMs_; }  // -1 before the first pause
  bool IsExhausted() const { return retryCount_ >= maxRetries_; }

  // Begins the next pause, which `token` can cancel. If no attempts are left, returns false and sets `delayMs` to -1.
  bool TryDelay(base::SharedTask<>& task, int& delayMs, base::CancellationToken token = {});
  // For callers that wait themselves: returns the length of the next pause, and counts the pause like TryDelay. Returns
  // -1 if no attempts are left.
  int NextDelayMs();
  // For callers that count failures themselves: returns the pause after this number of failures. It doubles with each
  // failure, from `firstSeconds` up to `mostSeconds`. Half of it is random, so that devices do not all return at the
  // same moment.
  static std::int64_t PauseMs(int failures, double mostSeconds, double firstSeconds = 1);
  // Waits for the next pause. False at once if no attempts are left. Ends cancelled if `token` is cancelled.
  base::SharedTask<bool> TryDelayAsync(base::CancellationToken token = {});

 private:
  int maxRetries_, baseDelayMs_, maxDelayMs_, minDelayMs_;
  int retryCount_ = 0;
  int lastDelayMs_ = -1;
};

}  // namespace sdk
