#include "server/offers/common/OfferRunClock.h"

#include <algorithm>
#include <cmath>
#include <ctime>

#include "base/Errors.h"

namespace server {

static double SecondsOf(clockid_t clock) {
  timespec time{};
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// The clock of base::Uptime stands still while the device sleeps, and the player's time goes on.
static double UptimeWithSleep() {
  const double awake = SecondsOf(CLOCK_MONOTONIC);  // first, so that what passes in between is no sleep
  return base::Uptime() + std::floor(SecondsOf(CLOCK_BOOTTIME) - awake);
}

OfferClockSource::OfferClockSource(std::function<double()> monotonic, std::function<base::Date()> device)
    : Monotonic(base::Given(std::move(monotonic), "monotonic")), Device(base::Given(std::move(device), "device")) {}

const std::shared_ptr<const OfferClockSource>& OfferClockSource::System() {
  static const auto system = std::make_shared<const OfferClockSource>(UptimeWithSleep, base::Date::UtcNow);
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
  return serverTime_.AddSeconds(std::max(elapsed, source_->Device().SecondsSince(deviceAtRead_)));
}

OfferRunClock OfferRunClock::MonotonicOnly() const {
  OfferRunClock clock = *this;
  clock.countsDeviceTime_ = false;
  return clock;
}

}  // namespace server
