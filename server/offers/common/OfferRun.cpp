#include "server/offers/common/OfferRun.h"

#include <utility>

namespace server {

bool OfferRun::HasEnded() const {
  return timing_.HasEnded || (timing_.ExpiresAt && clock_.Now() >= *timing_.ExpiresAt);
}

bool OfferRun::Apply(const OfferRunTiming& timing) {
  if (timing.ServerTime < timing_.ServerTime || (WasShown() && !timing.FirstShownAt)) return false;
  const bool hasChanged = timing.FirstShownAt != timing_.FirstShownAt || timing.ExpiresAt != timing_.ExpiresAt ||
                          timing.HasEnded != timing_.HasEnded;
  timing_ = timing;
  if (WasShown()) isDisplayPending_ = false;
  AnchorClockAt(timing.ServerTime);
  return hasChanged;
}

void OfferRun::AnchorClockAt(base::Date serverTime) {
  if (serverTime > clockAnchor_) {
    clock_ = OfferRunClock(serverTime);
    clockAnchor_ = serverTime;
  }
  PlanExpiry();
}

void OfferRun::PlanExpiry() {
  if (HasEnded() || !timing_.ExpiresAt) return expiryTimer_.Cancel();
  expiryTimer_.Schedule([clock = clock_, end = *timing_.ExpiresAt] { return end.SecondsSince(clock.Now()); });
}

bool OfferRun::TryBeginDisplayReport() { return isDisplayPending_ && !std::exchange(isDisplayReportInFlight_, true); }

void OfferRun::EndDisplayReport(bool isFinal) {
  isDisplayReportInFlight_ = false;
  if (isFinal) isDisplayPending_ = false;
}

}  // namespace server
