#include "server/offers/common/OfferExpiryTimer.h"

#include <algorithm>
#include <cmath>

#include "sdk/core/AsyncExtensions.h"
#include "server/offers/common/OfferInstance.h"

namespace server {

static base::SharedTask<> WaitAsync(std::function<double()> getSecondsLeft, std::function<void()> onExpired,
                                    base::CancellationToken token) {
  constexpr double longest = 30;
  for (double left = getSecondsLeft(); left > 0; left = getSecondsLeft()) {
    co_await base::Delay(static_cast<std::int64_t>(std::ceil(std::min(left, longest) * 1000)), token);
    token.ThrowIfCancelled();  // since the wait has ended
  }
  onExpired();
}

void OfferExpiryTimer::Schedule(std::function<double()> getSecondsLeft) {
  Cancel();
  if (isDisposed_) return;
  waiting_ = {};
  sdk::Forget(WaitAsync(std::move(getSecondsLeft), onExpired_, waiting_.Token()));
}

void OfferExpiryTimer::Dispose() {
  isDisposed_ = true;
  Cancel();
}

void OfferExpiryTimer::ScheduleAt(std::optional<base::Date> moment) {
  if (!moment) return Cancel();
  Schedule([moment] { return moment->SecondsSince(OfferTime()); });
}

}  // namespace server
