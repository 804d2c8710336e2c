#include "server/offers/endless/EndlessOffersCache.h"

namespace server {
RECORD_FIELDS(EndlessOffersCachedOfferRecord, InstanceId, CurrentSlotId, Cycle, HasBeenDisplayedOrSkipped, State,
              StartUtc, EndUtc, Config)
RECORD_FIELDS(EndlessOffersCache, SchemaVersion, UserId, Offers)

bool EndlessOffersCachedOfferRecord::MoveTo(const EndlessOfferCursor& position) {
  if (Config.FindIndex(position.CurrentSlotId) < 0 || !Config.IsLater(position, Position())) return false;
  CurrentSlotId = position.CurrentSlotId;
  Cycle = position.Cycle;
  HasBeenDisplayedOrSkipped = false;
  return true;
}

EndlessOffersCachedOfferRecord* EndlessOffersCache::Find(const std::string& userId, const std::string& instanceId) {
  for (EndlessOffersCachedOfferRecord& offer : Offers) {
    if (UserId == userId && offer.InstanceId == instanceId) return &offer;
  }
  return nullptr;
}

}  // namespace server
