#include "server/offers/common/OfferRunClock.h"

#include <algorithm>

namespace server {

base::Date OfferRunClock::MonotonicNow() const { return serverTime_.AddSeconds(base::Uptime() - monotonicAtRead_); }

base::Date OfferRunClock::Now() const {
  return std::max(MonotonicNow(), serverTime_.AddSeconds(base::Date::UtcNow().SecondsSince(deviceAtRead_)));
}

}  // namespace server
