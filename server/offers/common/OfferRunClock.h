#pragma once
#include "base/Time.h"

namespace server {

// The server's clock, going on by itself since it was last told.
class OfferRunClock {
 public:
  OfferRunClock() = default;  // begins in the year 1
  explicit OfferRunClock(base::Date serverTime) : serverTime_(serverTime) {}

  // A device clock that is moved forward takes it along, one that is moved back does not: nobody gains time.
  base::Date Now() const;
  base::Date MonotonicNow() const;  // whatever happens to the device's clock

 private:
  base::Date serverTime_;
  double monotonicAtRead_ = base::Uptime();
  base::Date deviceAtRead_ = base::Date::UtcNow();
};

}  // namespace server
