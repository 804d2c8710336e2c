#pragma once
#include <functional>

#include "base/SharedSemaphore.h"

namespace server {

// Lets through one update every 1.2 s on average, and up to five at once after a pause. Thread-safe.
class PresenceUpdateRateLimiter : public std::enable_shared_from_this<PresenceUpdateRateLimiter> {
 public:
  static constexpr double Refill = 1.2;  // seconds
  using Clock = std::function<double()>;
  using Delay = std::function<base::SharedTask<>(double seconds, base::CancellationToken token)>;
  PresenceUpdateRateLimiter(Clock clock, Delay delay);

  base::FreeTask<> TakeAsync(base::CancellationToken token);  // waits for its turn
  bool TryTake();                                             // never waits, and never overtakes waiting calls

 private:
  bool TakeIfFilled();
  base::FreeTask<> TakeWhenFilledAsync(base::CancellationToken token);
  const Clock clock_;
  const Delay delay_;
  base::SharedSemaphore gate_{1};  // guards the rest
  double tokens_, refilledAt_;
};

}  // namespace server
