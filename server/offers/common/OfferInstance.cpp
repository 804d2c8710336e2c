/*
 * Turns the server's list of feature instances into periods of one kind of offer, and tells which
 * state a period is in at the moment of the call. Of converts the server's relative seconds into
 * dates once. The state methods then compare these dates with OfferTime on each call and store
 * nothing, so two calls may differ.
 */
#include "server/offers/common/OfferInstance.h"

#include <algorithm>

#include "base/Letters.h"
#include "sdk/core/ITrustedTimeService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/UptimeWithSleep.h"

namespace server {
ENUM_NUMBERS(OfferState, Unspecified, NotStarted, Active, Expired)

OfferState OfferStateMapping::From(std::optional<FeatureState> state) {
  if (state == FeatureState::NotStarted) return OfferState::NotStarted;
  return state == FeatureState::Finished ? OfferState::Expired : OfferState::Active;
}

OfferState OfferInstance::StateNow() const {
  const base::Date now = OfferTime();
  if (EndUtc && now >= *EndUtc) return OfferState::Expired;
  // Only NotStarted moves on to Active. The end is checked first, so a period whose start and end
  // have both passed goes straight to Expired.
  return State == OfferState::NotStarted && StartUtc && now >= *StartUtc ? OfferState::Active : State;
}

OfferState OfferInstance::StateByDates() const {
  const bool isKnown = StateNow() != OfferState::Unspecified;  // false if another build has written the state
  if (!StartUtc || !EndUtc) return isKnown ? StateNow() : OfferState::Active;
  const base::Date now = OfferTime();
  if (now < *StartUtc) return OfferState::NotStarted;
  return now < *EndUtc ? OfferState::Active : OfferState::Expired;
}

std::optional<base::Date> OfferInstance::NextChange() const {
  const OfferState now = StateNow();
  if (now == OfferState::NotStarted && StartUtc) return StartUtc;
  return now != OfferState::Expired ? EndUtc : std::nullopt;
}

std::vector<OfferInstance> OfferInstance::Of(const FeatureInstanceListResult& list, const std::string& featureId) {
  // The list may have waited before this call: if it was received at uptime 100 and the uptime is
  // now 160, listedAt is 60 seconds ago.
  const base::Date listedAt = OfferTime().AddSeconds(list.ReceivedAt - sdk::UptimeWithSleep());
  std::vector<OfferInstance> instances;
  const auto add = [&](OfferInstance instance) {
    const bool isKnown =
        std::ranges::find(instances, instance.InstanceId, &OfferInstance::InstanceId) != instances.end();
    // The first entry with an id wins, so a scheduled instance takes precedence over a permanent
    // one.
    if (!base::IsBlank(instance.InstanceId) && !isKnown) instances.push_back(std::move(instance));
  };
  for (const FeatureInstance& instance : list.Instances) {
    if (instance.FeatureId != featureId) continue;
    OfferInstance offer{instance.InstanceId, OfferStateMapping::From(instance.State), {}, {}};
    const TimingData timing = instance.TimingData.value_or(TimingData());
    if (timing.EndDeltaSeconds < timing.StartDeltaSeconds) {
      // The deltas count backwards from listedAt: 50 means a start 50 seconds before it, and -3600
      // an end one hour after it.
      offer.StartUtc = listedAt.AddSeconds(-static_cast<double>(timing.StartDeltaSeconds));
      offer.EndUtc = listedAt.AddSeconds(-static_cast<double>(timing.EndDeltaSeconds));
    }
    add(std::move(offer));
  }
  for (const PermanentInstance& instance : list.PermanentInstances) {
    if (instance.FeatureId == featureId) add({instance.ContainerId, OfferStateMapping::From({}), {}, {}});
  }
  return instances;
}

base::Date OfferTime() {
  const auto trusted = sdk::MorvikTevlaServices::TryGet<sdk::ITrustedTimeService>();
  return trusted ? trusted->TrustedUtcNow() : base::Date::UtcNow();
}

}  // namespace server
