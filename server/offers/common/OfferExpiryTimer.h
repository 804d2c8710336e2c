#pragma once
#include <functional>
#include <mutex>
#include <optional>

#include "base/Cancellation.h"
#include "server/offers/common/OfferRunClock.h"

namespace server {

// Calls back once when a moment has come by a clock that may jump, on the thread that has scheduled it if that is the
// main thread. Never does once it is cancelled or gone. From any thread.
class OfferExpiryTimer {
 public:
  static constexpr double DefaultMaximumHop = 30;  // seconds; it looks at the clock at least that often

  explicit OfferExpiryTimer(std::function<void()> onExpired) : onExpired_(std::move(onExpired)) {}
  ~OfferExpiryTimer() { Cancel(); }
  OfferExpiryTimer(const OfferExpiryTimer&) = delete;
  OfferExpiryTimer& operator=(const OfferExpiryTimer&) = delete;

  // In place of what it waited for. When the moment has passed, it calls back at once, but after this has returned.
  void Schedule(base::Date expiresAt, const OfferRunClock& clock);
  void ScheduleAt(std::optional<base::Date> moment);  // of OfferTime; none: never
  void Cancel();
  void Dispose();  // it takes no moment any more

 private:
  void Schedule(std::function<double()> getSecondsLeft);

  const std::function<void()> onExpired_;
  std::mutex mutex_;
  base::CancellationSource waiting_;
  bool isDisposed_ = false;
};

}  // namespace server
