#pragma once
#include <functional>
#include <memory>

#include "base/Time.h"

namespace server {

// The clocks that OfferRunClock reads.
class OfferClockSource {
 public:
  OfferClockSource(std::function<double()> monotonic, std::function<base::Date()> device);
  const std::function<double()> Monotonic;   // seconds; only differences matter
  const std::function<base::Date()> Device;  // the device's date and time, which the player may change
  static const std::shared_ptr<const OfferClockSource>& System();
};

// The server's clock. Continues from the last time that the server sent.
class OfferRunClock {
 public:
  OfferRunClock() : OfferRunClock(base::Date()) {}  // starts in the year 1
  explicit OfferRunClock(base::Date serverTime,
                         std::shared_ptr<const OfferClockSource> source = OfferClockSource::System());

  // Returns the later of two times: one follows changes of the device's clock, the other ignores them. So the player
  // cannot gain time.
  base::Date Now() const;
  OfferRunClock MonotonicOnly() const;  // a copy that ignores changes of the device's clock

 private:
  std::shared_ptr<const OfferClockSource> source_;
  base::Date serverTime_;
  double monotonicAtRead_;
  base::Date deviceAtRead_;
  bool countsDeviceTime_ = true;
};

}  // namespace server
