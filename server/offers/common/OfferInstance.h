#pragma once
#include "server/liveops/FeatureInstance.h"

namespace server {

enum class OfferState { Unspecified = 0, NotStarted = 1, Active = 2, Expired = 3 };
const base::EnumNames& NamesOf(OfferState);

class OfferStateMapping {
 public:
  // Returns Active also for FeatureState::Anticipation, and for an empty `state`, which means an instance without a
  // schedule.
  static OfferState From(std::optional<FeatureState> state);
};

// One period of an offer, as scheduled by the server.
struct OfferInstance {
  std::string InstanceId;
  OfferState State = OfferState::Active;
  std::optional<base::Date> StartUtc, EndUtc;  // empty: unknown, or never

  // Returns State, or the state that the offer has reached since: Active after its start, Expired after its end.
  OfferState StateNow() const;
  OfferState StateByDates() const;  // for offers stored on the device: ignores State if both dates are known
  std::optional<base::Date> NextChange() const;  // when StateNow will change

  // Returns the instances of one kind of offers without duplicates, in the server's order.
  static std::vector<OfferInstance> Of(const FeatureInstanceListResult& list, const std::string& featureId);
};

// Returns the ids of instances, or of records that describe them.
template <class Described>
std::vector<std::string> InstanceIdsOf(const std::vector<Described>& all) {
  std::vector<std::string> ids;
  for (const Described& one : all) ids.push_back(one.InstanceId);
  return ids;
}

// The current time of the server, as far as the device knows it. Thread-safe.
base::Date OfferTime();

}  // namespace server
