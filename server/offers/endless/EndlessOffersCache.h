#pragma once
#include <optional>

#include "server/offers/common/OfferInstance.h"
#include "server/offers/endless/EndlessOfferServerConfig.h"
#include "server/storage/StorageObject.h"

namespace server {

// An endless offer as the server described it last, and where the player is in it.
struct EndlessOffersCachedOfferRecord : EndlessOfferCursor, OfferInstance {
  bool HasBeenDisplayedOrSkipped = false;  // the slot
  EndlessOfferServerConfig Config;         // with its conditions: without the server it opens to nobody else
  bool IsLeftOut = false;    // by the server's last answer, or over at a start; the position counts when it comes back
  std::string OfferId = {};  // the same as InstanceId, which has one offer; other builds read it
  static const base::Record& Fields();
  const EndlessOfferCursor& Position() const { return *this; }
  bool MoveTo(const EndlessOfferCursor& position);  // false, and nothing changes, when that is no later one
};

// What the device knows of a player's endless offers.
class EndlessOffersCache : public StorageObject<EndlessOffersCache> {
 public:
  static constexpr int CurrentSchemaVersion = 1;
  int SchemaVersion = CurrentSchemaVersion;  // what another build has written is not read
  std::string UserId;                        // whose they are; empty: of whoever signs in next
  std::vector<EndlessOffersCachedOfferRecord> Offers;
  static const base::Record& Fields();

  void BelongTo(const std::string& userId);  // empty when it was another one's, or another build's
  // These are the offers now. What was claimed of others is remembered until they end.
  void Describe(std::vector<EndlessOffersCachedOfferRecord> offers);
  void KeepOnly(const std::vector<std::string>& instanceIds);  // and what is left out or over
  EndlessOffersCachedOfferRecord* Find(const std::string& instanceId);
};

}  // namespace server
