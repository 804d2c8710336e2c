/*
 * Merges the server's answers about one run with what has happened on the device since. Apply
 * replaces the timing, moves the clock forward and plans the timer anew, so HasEnded and the timer
 * work from the same expiry and clock.
 */
#include "server/offers/common/OfferRun.h"

#include <utility>

namespace server {

bool OfferRun::HasEnded() const {
  return timing_.HasEnded || (timing_.ExpiresAt && clock_.Now() >= *timing_.ExpiresAt);
}

bool OfferRun::Accepts(const OfferRunTiming& timing) const {
  // An answer with the same server time is still accepted, but one without a first display is
  // refused once the run was shown.
  return !isDisposed_ && timing.ServerTime >= timing_.ServerTime && (!WasShown() || timing.FirstShownAt);
}

bool OfferRun::Apply(const OfferRunTiming& timing) {
  if (!Accepts(timing)) return false;
  const bool hasChanged = timing.FirstShownAt != timing_.FirstShownAt || timing.ExpiresAt != timing_.ExpiresAt ||
                          timing.HasEnded != timing_.HasEnded;
  timing_ = timing;
  isUnknownToServer_ = false;
  if (WasShown()) isDisplayPending_ = false;
  AnchorClockAt(timing.ServerTime);
  return hasChanged;
}

void OfferRun::AnchorClockAt(base::Date serverTime) {
  if (isDisposed_) return;
  if (serverTime > clockAnchor_) {
    clock_ = OfferRunClock(serverTime, clockSource_);
    clockAnchor_ = serverTime;
  }
  // Planned even if the clock stays, because Apply may have changed the expiry.
  PlanExpiry();
}

void OfferRun::PlanExpiry() {
  if (HasEnded() || !timing_.ExpiresAt) return expiryTimer_.Cancel();
  expiryTimer_.Schedule(*timing_.ExpiresAt, clock_);
}

// The flag is set only if a display is pending, so a call with nothing to report does not block a
// later one.
bool OfferRun::TryBeginDisplayReport() { return isDisplayPending_ && !std::exchange(isDisplayReportInFlight_, true); }

void OfferRun::EndDisplayReport(bool isFinal) {
  isDisplayReportInFlight_ = false;
  if (!isFinal) return;
  isDisplayPending_ = false;
  isUnknownToServer_ = true;
}

void OfferRun::TakeOver(const OfferRun& earlier) {
  if (earlier.WasShown()) Apply(earlier.timing_);
  if (earlier.isDisplayPending_) MarkDisplayed();
  isDisplayReportInFlight_ = earlier.isDisplayReportInFlight_;
}

void OfferRun::Dispose() {
  isDisposed_ = true;
  expiryTimer_.Dispose();
}

}  // namespace server
