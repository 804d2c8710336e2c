#pragma once
#include <optional>

#include "server/offers/common/OfferExpiryTimer.h"
#include "server/offers/common/OfferRunClock.h"

namespace server {

// The player's time with an offer, as the server knows it.
struct OfferRunTiming {
  std::optional<base::Date> FirstShownAt;  // empty: the player has not seen the offer yet
  std::optional<base::Date> ExpiresAt;     // empty: never, or unknown until the player has seen the offer
  bool HasEnded = false;                   // true if the offer has ended early
  base::Date ServerTime;                   // when the server sent this
};

// The player's time with one offer, which continues between the server's answers. Main thread only.
class OfferRun {
 public:
  // A null `clockSource` means the system's clocks.
  explicit OfferRun(std::function<void()> onExpired, std::shared_ptr<const OfferClockSource> clockSource = nullptr)
      : clockSource_(clockSource ? std::move(clockSource) : OfferClockSource::System()),
        expiryTimer_(std::move(onExpired)),
        clock_({}, clockSource_) {}

  bool WasShown() const { return timing_.FirstShownAt.has_value(); }
  bool HasEnded() const;
  const OfferRunTiming& Timing() const { return timing_; }
  const OfferRunClock& Clock() const { return clock_; }
  base::Date ClockAnchor() const { return clockAnchor_; }

  // Apply takes over an answer unless it is outdated, and returns whether it has changed anything. Accepts tells
  // whether it would be taken over. A run that the player has seen never becomes unseen.
  bool Accepts(const OfferRunTiming& timing) const;
  bool Apply(const OfferRunTiming& timing);
  void AnchorClockAt(base::Date serverTime);  // sets the clock, unless the server has already sent a later time

  // Call MarkDisplayed when the player sees the offer. The display is pending until the server knows of it.
  void MarkDisplayed() { isDisplayPending_ = !WasShown() && !isUnknownToServer_; }
  bool IsDisplayPending() const { return isDisplayPending_; }
  bool TryBeginDisplayReport();  // false if there is nothing to report, or a report is under way
  // Call when the report has ended. Pass `isFinal` if the server does not know the run: it is then not reported again.
  void EndDisplayReport(bool isFinal);
  // Copies from an earlier object for the same run whether the player has seen the offer, and a report under way.
  void TakeOver(const OfferRun& earlier);
  void Dispose();  // stops the timer; nothing changes any more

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
