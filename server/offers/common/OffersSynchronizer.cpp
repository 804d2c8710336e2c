/*
 * Lists the player's instances of one feature for a sync pass, gives a failed read one repeat, and
 * detects a corrected clock from the device's computed start-up moment.
 */
#include "server/offers/common/OffersSynchronizer.h"

#include <cmath>

#include "server/offers/common/OfferRunClock.h"
#include "server/offers/common/OffersLogger.h"

namespace server {

base::FreeTask<std::vector<OfferInstance>> OffersSynchronizer::ListAsync(Needs needs, base::CancellationToken token) {
  const auto list = co_await needs.instances->List(token);
  if (list.IsSuccess()) co_return OfferInstance::Of(list.Value(), needs.featureId);
  if (list.GetError().Exception()) std::rethrow_exception(list.GetError().Exception());
  throw base::InvalidOperation(list.GetError().Message());
}

LiveOpsRetryPolicy OffersSynchronizer::RetryOnce() const {
  LiveOpsRetryPolicy policy{.maxAttempts = 2, .operationLabel = "Offers sync"};
  policy.logRetry = [what = needs_.featureId](int, const std::exception_ptr& error) {
    OffersLog().Warn("Sync of {} failed ({}). Retrying once.", what, base::MessageOf(error));
  };
  return policy;
}

base::Date OffersSynchronizer::TimeAtBoot() { return OfferTime().AddSeconds(-OfferClockSource::System()->Monotonic()); }

// Both clocks advance together, so the start-up moment stays put until offer time is corrected:
// setting it forward by 300 seconds gives true, by exactly 60 gives false.
bool OffersSynchronizer::HasTimeMoved() const {
  constexpr double bearable = 60;  // seconds
  return timeAtPass_ && std::abs(TimeAtBoot().SecondsSince(*timeAtPass_)) > bearable;
}

}  // namespace server
