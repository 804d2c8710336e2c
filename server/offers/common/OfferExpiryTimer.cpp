#include "server/offers/common/OfferExpiryTimer.h"

#include <algorithm>
#include <cmath>

#include "sdk/core/AsyncExtensions.h"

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
  waiting_ = {};
  sdk::Forget(WaitAsync(std::move(getSecondsLeft), onExpired_, waiting_.Token()));
}

}  // namespace server
