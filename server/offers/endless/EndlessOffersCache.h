#pragma once
#include <optional>

#include "server/offers/common/OfferInstance.h"
#include "server/offers/endless/EndlessOfferServerConfig.h"
#include "server/storage/StorageObject.h"

namespace server {

// An endless offer as the server described it last, and where the player is in it.
struct EndlessOffersCachedOfferRecord : EndlessOfferCursor {
  std::string InstanceId;
  bool HasBeenDisplayedOrSkipped = false;  // the slot
  OfferState State = OfferState::Unspecified;
  std::optional<base::Date> StartUtc, EndUtc;
  EndlessOfferServerConfig Config;
  static const base::Record& Fields();
  const EndlessOfferCursor& Position() const { return *this; }
  bool MoveTo(const EndlessOfferCursor& position);  // false, and nothing changes, when that is no later one
};

// What the device knows of a player's endless offers.
class EndlessOffersCache : public StorageObject<EndlessOffersCache> {
 public:
  static constexpr int CurrentSchemaVersion = 1;
  int SchemaVersion = CurrentSchemaVersion;  // what another build has written is not read
  std::string UserId;                        // whose they are
  std::vector<EndlessOffersCachedOfferRecord> Offers;
  static const base::Record& Fields();
  EndlessOffersCachedOfferRecord* Find(const std::string& userId, const std::string& instanceId);
};

}  // namespace server
