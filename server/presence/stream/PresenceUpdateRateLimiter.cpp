/*
 * A token bucket that refills by elapsed time whenever a call asks for a token. The gate stays
 * held while a call waits for its token, so later calls queue behind it and TryTake gives up.
 */
#include "server/presence/stream/PresenceUpdateRateLimiter.h"

#include <algorithm>

namespace server {

static constexpr double most = 5;

PresenceUpdateRateLimiter::PresenceUpdateRateLimiter(Clock clock, Delay delay)
    : clock_(base::Given(std::move(clock), "clock")),
      delay_(base::Given(std::move(delay), "delay")),
      tokens_(most),
      refilledAt_(clock_()) {}

bool PresenceUpdateRateLimiter::TakeIfFilled() {
  const double now = clock_();
  // From 0.5 tokens, 3 s later there are 0.5 + 3 / 1.2 = 3.
  tokens_ = std::min(most, tokens_ + (now - refilledAt_) / Refill);
  refilledAt_ = now;
  if (tokens_ < 1) return false;
  tokens_ -= 1;
  return true;
}

bool PresenceUpdateRateLimiter::TryTake() {
  if (!gate_.TryEnter()) return false;
  const bool isTaken = TakeIfFilled();
  gate_.Leave();
  return isTaken;
}

base::FreeTask<> PresenceUpdateRateLimiter::TakeAsync(base::CancellationToken token) {
  co_await gate_.Enter(token);
  const auto taking = co_await base::Settled(TakeWhenFilledAsync(token));
  gate_.Leave();
  taking.Result();
}

// With 0.25 tokens left it waits 0.75 * 1.2 + 0.001 = 0.901 s; the extra millisecond keeps
// rounding from leaving it just short of one token.
base::FreeTask<> PresenceUpdateRateLimiter::TakeWhenFilledAsync(base::CancellationToken token) {
  while (!TakeIfFilled()) co_await delay_((1 - tokens_) * Refill + 0.001, token);
}

}  // namespace server
