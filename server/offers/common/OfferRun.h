#pragma once
#include <optional>

#include "server/offers/common/OfferExpiryTimer.h"
#include "server/offers/common/OfferRunClock.h"

namespace server {

// What the server says about the player's time with an offer.
struct OfferRunTiming {
  std::optional<base::Date> FirstShownAt;  // none: the player has not seen it yet
  std::optional<base::Date> ExpiresAt;     // none: never, or not known before he has seen it
  bool HasEnded = false;                   // whatever the time
  base::Date ServerTime;                   // when it said so
};

// The player's time with one offer. Between the server's answers it goes on by itself. Main thread.
class OfferRun {
 public:
  // Without a source it goes by the system's clocks.
  explicit OfferRun(std::function<void()> onExpired, std::shared_ptr<const OfferClockSource> clockSource = nullptr)
      : clockSource_(clockSource ? std::move(clockSource) : OfferClockSource::System()),
        expiryTimer_(std::move(onExpired)),
        clock_({}, clockSource_) {}

  bool WasShown() const { return timing_.FirstShownAt.has_value(); }
  bool HasEnded() const;
  const OfferRunTiming& Timing() const { return timing_; }
  const OfferRunClock& Clock() const { return clock_; }
  base::Date ClockAnchor() const { return clockAnchor_; }

  // Takes a newer answer, and says whether it changes anything. A run that was seen never becomes unseen.
  bool Accepts(const OfferRunTiming& timing) const;
  bool Apply(const OfferRunTiming& timing);
  void AnchorClockAt(base::Date serverTime);  // unless it is older than what the clock goes by

  // A display is pending until the server has heard of it.
  void MarkDisplayed() { isDisplayPending_ = !WasShown() && !isUnknownToServer_; }
  bool IsDisplayPending() const { return isDisplayPending_; }
  bool TryBeginDisplayReport();            // false when there is nothing to report, or somebody does it already
  void EndDisplayReport(bool isFinal);     // final: not again, unless the server knows the run after all
  void TakeOver(const OfferRun& earlier);  // what is known of the same run, and what is being reported
  void Dispose();                          // nothing changes any more

 private:
  void PlanExpiry();

  const std::shared_ptr<const OfferClockSource> clockSource_;
  OfferExpiryTimer expiryTimer_;
  OfferRunTiming timing_;
  OfferRunClock clock_;
  base::Date clockAnchor_;
  bool isDisplayPending_ = false, isDisplayReportInFlight_ = false;
  bool isUnknownToServer_ = false, isDisposed_ = false;
};

}  // namespace server
