/*
 * Passes the start of an offer's run to the registered trackers, and turns it into an analytics
 * event. NotifyRunStarted dispatches to the trackers, and the tracker defined here builds the
 * payload and sends it.
 */
#include "server/offers/single/SingleOffersTrackerRegistry.h"

#include "base/Letters.h"
#include "server/core/tracking/NakamaAnalyticsTracker.h"
#include "server/offers/common/OffersLogger.h"

namespace server {

void SingleOffersTrackerRegistry::NotifyRunStarted(const SingleOfferRunStartedEvent& event) const {
  Dispatch([&](ISingleOffersEventTracker& tracker) { tracker.OnSingleOfferRunStarted(event); },
           "OnSingleOfferRunStarted");
}
// The message is an argument and not the format itself, so braces in it are not taken for
// placeholders.
void SingleOffersTrackerRegistry::LogWarning(const std::string& message) const { OffersLog().Warn("{}", message); }

void SingleOffersKelEventTracker::OnSingleOfferRunStarted(const SingleOfferRunStartedEvent& event) {
  sdk::Properties payload = {{"offer_type", "single_offer"},
                             {"offer_id", event.OfferId},
                             {"feature_instance_id", event.FeatureInstanceId},
                             // All names are single words.
                             {"timer_mode", base::ToLower(base::NameOf(event.TimerMode))}};
  // Without an end date the key is left out altogether, not sent empty.
  if (event.ExpiresAt) payload["expires_at"] = event.ExpiresAt->ToText();
  NakamaAnalyticsTracker::Send("qb_single_offer_run_started", KelEventContext::Build(payload));
}

}  // namespace server
