#pragma once
#include <functional>
#include <mutex>
#include <optional>

#include "base/Cancellation.h"
#include "server/offers/common/OfferRunClock.h"

namespace server {

// Calls back once at a given moment, by a clock that may jump. If Schedule was called on the main thread, the callback
// runs there, and never after a Cancel on the main thread. Otherwise the callback runs on any thread, and may still be
// running when Cancel returns. Thread-safe.
class OfferExpiryTimer {
 public:
  static constexpr double DefaultMaximumHop = 30;  // seconds; the clock is checked at least this often

  explicit OfferExpiryTimer(std::function<void()> onExpired) : onExpired_(std::move(onExpired)) {}
  ~OfferExpiryTimer() { Cancel(); }
  OfferExpiryTimer(const OfferExpiryTimer&) = delete;
  OfferExpiryTimer& operator=(const OfferExpiryTimer&) = delete;

  // Replaces the earlier moment. If the moment has passed, the callback runs soon, in rare cases within this call.
  void Schedule(base::Date expiresAt, const OfferRunClock& clock);
  void ScheduleAt(std::optional<base::Date> moment);  // by OfferTime; empty: never
  void Cancel();
  void Dispose();  // cancels; later calls of Schedule do nothing

 private:
  void Schedule(std::function<double()> getSecondsLeft);

  const std::function<void()> onExpired_;
  std::mutex mutex_;
  base::CancellationSource waiting_;
  bool isDisposed_ = false;
};

}  // namespace server
