/*
 * Waits for a moment and then calls a callback, with one current wait per timer. The scheduling
 * methods lead to the first Schedule, which replaces the current wait, and Cancel ends it. After
 * Dispose, no new wait can begin.
 */
#include "server/offers/common/OfferExpiryTimer.h"

#include <algorithm>
#include <cmath>

#include "sdk/core/AsyncExtensions.h"
#include "server/offers/common/OfferInstance.h"

namespace server {

static base::SharedTask<> WaitAsync(std::function<double()> getSecondsLeft, std::function<void()> onExpired,
                                    base::CancellationToken token) {
  double left = getSecondsLeft();
  // The remaining time is read anew after each hop, so a clock that is changed during the wait is
  // noticed at the end of the hop.
  do {
    const double hop = std::clamp(left, 0.0, OfferExpiryTimer::DefaultMaximumHop);
    // Rounded up to whole milliseconds: 0.0004 seconds become 1 and not 0, which would repeat the
    // loop without waiting.
    co_await base::Delay(static_cast<std::int64_t>(std::ceil(hop * 1000)), token);
    token.ThrowIfCancelled();  // may have been cancelled at the end of the wait
    left = getSecondsLeft();
  } while (left > 0);
  onExpired();
}

void OfferExpiryTimer::Schedule(std::function<double()> getSecondsLeft) {
  base::CancellationSource earlier;
  base::CancellationToken token;
  {
    const std::lock_guard lock(mutex_);
    if (isDisposed_) return;
    // The source is replaced and its token taken under one lock, so that two threads never wait with the same token.
    std::swap(earlier, waiting_);
    token = waiting_.Token();
  }
  earlier.Cancel();
  sdk::Forget(WaitAsync(std::move(getSecondsLeft), onExpired_, token));
}

void OfferExpiryTimer::Schedule(base::Date expiresAt, const OfferRunClock& clock) {
  // The clock is copied, since the wait outlasts this call.
  Schedule([expiresAt, clock] { return expiresAt.SecondsSince(clock.Now()); });
}

void OfferExpiryTimer::ScheduleAt(std::optional<base::Date> moment) {
  if (!moment) return Cancel();
  Schedule([moment] { return moment->SecondsSince(OfferTime()); });
}

void OfferExpiryTimer::Cancel() {
  base::CancellationSource waiting;
  {
    const std::lock_guard lock(mutex_);
    std::swap(waiting, waiting_);
  }
  waiting.Cancel();
}

void OfferExpiryTimer::Dispose() {
  {
    const std::lock_guard lock(mutex_);
    // Set before Cancel, so that no other thread can start a wait between the two steps that would
    // then go on.
    isDisposed_ = true;
  }
  Cancel();
}

}  // namespace server
