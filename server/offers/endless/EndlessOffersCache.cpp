/*
 * Keeps one player's stored endless offers in step with the server's answers without losing
 * progress. BelongTo must precede Describe, so that nobody inherits another player's offers;
 * Describe then merges a new list, in which MoveTo lets a position go forwards but never back.
 * Offers that the server left out stay as a memory of the position.
 */
#include "server/offers/endless/EndlessOffersCache.h"

#include <algorithm>
#include <utility>

namespace server {
RECORD_FIELDS(EndlessOffersCachedOfferRecord, OfferId, InstanceId, CurrentSlotId, Cycle, HasBeenDisplayedOrSkipped,
              State, StartUtc, EndUtc, Config, IsLeftOut)
RECORD_FIELDS(EndlessOffersCache, SchemaVersion, UserId, Offers)

bool EndlessOffersCachedOfferRecord::MoveTo(const EndlessOfferCursor& position) {
  if (Config.FindIndex(position.CurrentSlotId) < 0 || !Config.IsLater(position, Position())) return false;
  CurrentSlotId = position.CurrentSlotId;
  Cycle = position.Cycle;
  // The flag belonged to the slot that was just left.
  HasBeenDisplayedOrSkipped = false;
  return true;
}

void EndlessOffersCache::BelongTo(const std::string& userId) {
  // Data without an owner goes to this player, but is still cleared below if its schema differs.
  if (UserId.empty()) UserId = userId;
  if (UserId == userId && SchemaVersion == CurrentSchemaVersion) return;
  SchemaVersion = CurrentSchemaVersion;
  UserId = userId;
  Offers.clear();
}

void EndlessOffersCache::Describe(std::vector<EndlessOffersCachedOfferRecord> offers) {
  std::vector<EndlessOffersCachedOfferRecord> earlier = std::exchange(Offers, std::move(offers));
  for (EndlessOffersCachedOfferRecord& record : earlier) {
    if (EndlessOffersCachedOfferRecord* present = Find(record.InstanceId)) {
      present->MoveTo(record.Position());  // a claim may have been stored since the request
    } else if (record.StateNow() != OfferState::Expired && record.Config.FindIndex(record.CurrentSlotId) >= 0) {
      record.IsLeftOut = true;
      Offers.push_back(std::move(record));
    }
  }
}

void EndlessOffersCache::KeepOnly(const std::vector<std::string>& instanceIds) {
  for (EndlessOffersCachedOfferRecord& record : Offers) {
    // Offers that have ended are not removed, since the device's clock may be wrong.
    record.IsLeftOut |= record.StateByDates() == OfferState::Expired;
  }
  // Runs after the marking above, so ended offers survive even if their ids are not listed.
  std::erase_if(Offers, [&](const EndlessOffersCachedOfferRecord& record) {
    return !record.IsLeftOut && std::ranges::find(instanceIds, record.InstanceId) == instanceIds.end();
  });
}

// The pointer leads into the Offers vector, so it must not be used after an offer has been added
// or removed.
EndlessOffersCachedOfferRecord* EndlessOffersCache::Find(const std::string& instanceId) {
  const auto found = std::ranges::find(Offers, instanceId, &EndlessOffersCachedOfferRecord::InstanceId);
  return found != Offers.end() ? &*found : nullptr;
}

}  // namespace server
