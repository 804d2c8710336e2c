#pragma once
#include "server/liveops/LiveOpsRetry.h"

namespace server {

// Each sync of the battle pass sends again the unlocks of tracks that the server has not answered. These values say how
// often and how long it repeats these calls. Times are in seconds.
struct BattlePassUnlockRetryPolicy {
  static constexpr double RecoverBaseDelay = LiveOpsRetryPolicy::InlineBaseDelay;
  static constexpr double RecoverMaxDelay = LiveOpsRetryPolicy::InlineMaxDelay;
  static constexpr double RecoverMaxElapsed = 30;  // limit for the sum of all pauses between calls in one sync
  static constexpr int RecoverMaxAttempts = 5;     // for each unlock
  static double GetInlineDelayBeforeAttempt(int attempt) {
    return LiveOpsRetryPolicy::GetInlineDelayBeforeAttempt(attempt);
  }
  static bool IsTransient(const std::exception_ptr& error) { return LiveOpsRetryPolicy::IsTransient(error); }
};

}  // namespace server
