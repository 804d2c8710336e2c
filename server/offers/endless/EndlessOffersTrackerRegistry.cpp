/*
 * Carries the news that the player's offers are known from the registry to its trackers. The event
 * builds its own parameters, so the analytics tracker adds only the event name and the shared
 * context.
 */
#include "server/offers/endless/EndlessOffersTrackerRegistry.h"

#include "server/core/tracking/NakamaAnalyticsTracker.h"
#include "server/offers/endless/EndlessOffersLogger.h"

namespace server {
ENUM_NAMES(EndlessOffersSnapshotSource, Cache, Server)

sdk::Properties EndlessOffersReadyEvent::ToLiveOpsReadyParameters() const {
  // The source goes out by name: three unconfirmed offers from the cache give "Cache", 3 and
  // false.
  return {
      {"source", base::NameOf(Source)}, {"offers_count", OffersCount}, {"is_snapshot_confirmed", IsSnapshotConfirmed}};
}

void EndlessOffersTrackerRegistry::NotifyReady(const IEndlessOffersReadyEvent& event) const {
  Dispatch([&](IEndlessOffersEventTracker& tracker) { tracker.OnEndlessOffersReady(event); }, "OnEndlessOffersReady");
}
void EndlessOffersTrackerRegistry::LogWarning(const std::string& message) const {
  EndlessOffersLog().Warn("{}", message);
}

void EndlessOffersKelEventTracker::OnEndlessOffersReady(const IEndlessOffersReadyEvent& event) {
  NakamaAnalyticsTracker::Send("qb_endless_offers_ready", KelEventContext::Build(event.ToLiveOpsReadyParameters()));
}

}  // namespace server
