/*
 * Counts on from a server time by how far two clocks have moved since the object was built. Copies
 * keep these first readings, so MonotonicOnly continues from the same start.
 */
#include "server/offers/common/OfferRunClock.h"

#include <algorithm>

#include "base/Errors.h"
#include "sdk/core/UptimeWithSleep.h"

namespace server {

OfferClockSource::OfferClockSource(std::function<double()> monotonic, std::function<base::Date()> device)
    : Monotonic(base::Given(std::move(monotonic), "monotonic")), Device(base::Given(std::move(device), "device")) {}

const std::shared_ptr<const OfferClockSource>& OfferClockSource::System() {
  static const auto system = std::make_shared<const OfferClockSource>(sdk::UptimeWithSleep, base::Date::UtcNow);
  return system;
}

OfferRunClock::OfferRunClock(base::Date serverTime, std::shared_ptr<const OfferClockSource> source)
    : source_(base::Given(std::move(source), "source")),
      serverTime_(serverTime),
      monotonicAtRead_(source_->Monotonic()),
      deviceAtRead_(source_->Device()) {}

base::Date OfferRunClock::Now() const {
  const double elapsed = source_->Monotonic() - monotonicAtRead_;
  if (!countsDeviceTime_) return serverTime_.AddSeconds(elapsed);
  // If 60 seconds have passed and the device's clock was set back an hour, the larger of 60 and
  // -3540 counts, which is 60. Set forward an hour, it gives 3660.
  return serverTime_.AddSeconds(std::max(elapsed, source_->Device().SecondsSince(deviceAtRead_)));
}

OfferRunClock OfferRunClock::MonotonicOnly() const {
  OfferRunClock clock = *this;
  clock.countsDeviceTime_ = false;
  return clock;
}

}  // namespace server
