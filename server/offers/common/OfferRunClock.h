#pragma once
#include <functional>
#include <memory>

#include "base/Time.h"

namespace server {

// Where clocks read how time passes.
class OfferClockSource {
 public:
  OfferClockSource(std::function<double()> monotonic, std::function<base::Date()> device);
  const std::function<double()> Monotonic;   // seconds; only differences count
  const std::function<base::Date()> Device;  // the time of the device, which its owner may change
  static const std::shared_ptr<const OfferClockSource>& System();
};

// The server's clock, going on by itself since it was last told.
class OfferRunClock {
 public:
  OfferRunClock() : OfferRunClock(base::Date()) {}  // begins in the year 1
  explicit OfferRunClock(base::Date serverTime,
                         std::shared_ptr<const OfferClockSource> source = OfferClockSource::System());

  // A device clock that is moved forward takes it along, one that is moved back does not: nobody gains time.
  base::Date Now() const;
  OfferRunClock MonotonicOnly() const;  // the same, whatever happens to the device's clock

 private:
  std::shared_ptr<const OfferClockSource> source_;
  base::Date serverTime_;
  double monotonicAtRead_;
  base::Date deviceAtRead_;
  bool countsDeviceTime_ = true;
};

}  // namespace server
