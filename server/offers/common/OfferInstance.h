#pragma once
#include "server/liveops/FeatureInstance.h"

namespace server {

enum class OfferState { Unspecified = 0, NotStarted = 1, Active = 2, Expired = 3 };
const base::EnumNames& NamesOf(OfferState);

class OfferStateMapping {
 public:
  static OfferState From(std::optional<FeatureState> state);  // announced ones can be had, and those without a schedule
};

// One run of an offer, as the server has planned it.
struct OfferInstance {
  std::string InstanceId;
  OfferState State = OfferState::Active;
  std::optional<base::Date> StartUtc, EndUtc;  // none: nobody knows, or never

  OfferState StateNow() const;                   // an announced one begins, and a running one ends, in its time
  OfferState StateByDates() const;               // for what the server has said long ago; by both dates, if known
  std::optional<base::Date> NextChange() const;  // of StateNow

  // Those of one kind of offers, each once, in the server's order.
  static std::vector<OfferInstance> Of(const FeatureInstanceListResult& list, const std::string& featureId);
};

// Of instances, and of what describes them.
template <class Described>
std::vector<std::string> InstanceIdsOf(const std::vector<Described>& all) {
  std::vector<std::string> ids;
  for (const Described& one : all) ids.push_back(one.InstanceId);
  return ids;
}

// The present as the server sees it, as well as this device can know. From any thread.
base::Date OfferTime();

}  // namespace server
