#pragma once
#include <functional>
#include <optional>

#include "base/Cancellation.h"
#include "base/Time.h"

namespace server {

// Calls back once when a moment of a clock that may jump has come. Main thread; never calls back once it is cancelled
// or gone.
class OfferExpiryTimer {
 public:
  explicit OfferExpiryTimer(std::function<void()> onExpired) : onExpired_(std::move(onExpired)) {}
  ~OfferExpiryTimer() { Cancel(); }
  OfferExpiryTimer(const OfferExpiryTimer&) = delete;
  OfferExpiryTimer& operator=(const OfferExpiryTimer&) = delete;

  // In place of what it waited for. The clock is asked at least every 30 seconds.
  void Schedule(std::function<double()> getSecondsLeft);
  void ScheduleAt(std::optional<base::Date> moment);  // of OfferTime; none: never
  void Cancel() { waiting_.Cancel(); }
  void Dispose();  // it takes no moment any more

 private:
  const std::function<void()> onExpired_;
  base::CancellationSource waiting_;
  bool isDisposed_ = false;
};

}  // namespace server
