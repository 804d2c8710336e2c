#pragma once
#include <optional>

#include "server/offers/common/OfferInstance.h"
#include "server/offers/endless/EndlessOfferServerConfig.h"
#include "server/storage/StorageObject.h"

namespace server {

// The server's last description of an endless offer, and the player's position in it.
struct EndlessOffersCachedOfferRecord : EndlessOfferCursor, OfferInstance {
  bool HasBeenDisplayedOrSkipped = false;  // applies to the current slot
  EndlessOfferServerConfig Config;         // includes the conditions, which also apply without the server
  // True if the server's last answer omitted the offer, or the offer had ended when the game started. The position is
  // used again if the offer returns.
  bool IsLeftOut = false;
  std::string OfferId = {};  // the same as InstanceId, since each instance has one offer; part of the file's format
  static const base::Record& Fields();
  const EndlessOfferCursor& Position() const { return *this; }
  bool MoveTo(const EndlessOfferCursor& position);  // returns false and changes nothing unless the position is later
};

// The stored data of a player's endless offers.
class EndlessOffersCache : public StorageObject<EndlessOffersCache> {
 public:
  static constexpr int CurrentSchemaVersion = 1;
  int SchemaVersion = CurrentSchemaVersion;  // data of another version is not read
  std::string UserId;                        // the owner of the data; empty: the next player who signs in
  std::vector<EndlessOffersCachedOfferRecord> Offers;
  static const base::Record& Fields();

  void BelongTo(const std::string& userId);  // clears the data if it belongs to another player or another version
  // Replaces the offers. An earlier offer that is not among the new ones is kept with IsLeftOut, unless it has ended.
  void Describe(std::vector<EndlessOffersCachedOfferRecord> offers);
  // Removes all other offers, except those with IsLeftOut. Offers that have ended get IsLeftOut and stay until the next
  // call of Describe, since the device's clock may be wrong.
  void KeepOnly(const std::vector<std::string>& instanceIds);
  EndlessOffersCachedOfferRecord* Find(const std::string& instanceId);
};

}  // namespace server
