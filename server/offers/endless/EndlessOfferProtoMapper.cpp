/*
 * Turns protobuf answers about endless offers into the module's own structures. MapConfigs splits
 * the raw answer into entries and passes MapConfig to the batch reader for them; MapConfig parses
 * an entry, maps its slots with MapSlot and ends with Check, so an invalid configuration leaves it
 * as an exception. MapCursor and ThrowIfEpicFailure serve answers that the caller has parsed
 * already.
 */
#include "server/offers/endless/EndlessOfferProtoMapper.h"

#include <algorithm>

#include "server/offers/common/OfferWire.h"
#include "server/wire/endless_offer.pb.h"

namespace server {
namespace api = nakama::api;

static constexpr OfferConditionTexts conditionTexts{
    .noField = "Endless offer condition rule has no field name.",
    .noNumber = "Endless offer condition '{}' has a non-numeric value ('{}'); only numeric comparisons are supported.",
    .noOperator = "Endless offer condition '{}' has an unspecified or unrecognized operator ('{}').",
    .noJoin = "Endless offer condition group has an unrecognized join ('{}').",
};

static OfferSlotServerConfig MapSlot(const std::string& who, const api::EndlessOfferSlotServerConfig& wire) {
  OfferSlotServerConfig slot;
  slot.SlotId = wire.slot_id();
  slot.Rewards = CopyMap(wire.rewards());
  slot.Presentation = CopyMap(wire.presentation());
  slot.Meta = CopyMap(wire.custom_data());
  // A free slot's product id is left empty even if the message has one, since Check rejects a free
  // slot with a product id.
  if (wire.cost_type() == api::ENDLESS_OFFER_SLOT_COST_FREE) {
    slot.CostType = OfferPriceType::Free;
  } else if (wire.cost_type() == api::ENDLESS_OFFER_SLOT_COST_PAID) {
    slot.CostType = OfferPriceType::Iap;
    slot.ProductId = ResolveProductId(wire, who);
  } else {
    // An unset or unknown cost type must not pass as free, or the slot would be given away.
    throw base::NotSupported(base::Format("{} has a slot with an unsupported cost type ('{}').", who,
                                          WireName(wire.cost_type(), api::EndlessOfferSlotCost_Name)));
  }
  return slot;
}

static EndlessOfferServerConfig MapConfig(const OfferBatchReader::Entry& entry) {
  const std::string who = "Endless offer '" + entry.InstanceId + "'";
  api::EndlessOfferServerConfig wire;
  if (!wire.ParseFromString(entry.Message)) throw base::InvalidData(who + " cannot be read.");
  EndlessOfferServerConfig config;
  for (const auto& slot : wire.slots()) config.Slots.push_back(MapSlot(who, slot));
  config.LoopReturnSlotId = wire.loop_return_slot_id();
  config.PostFinishRetentionSeconds = wire.post_finish_retention_seconds();
  config.Presentation = CopyMap(wire.presentation());
  config.Meta = CopyMap(wire.custom_data());
  config.Triggers = {wire.triggers().begin(), wire.triggers().end()};
  config.Conditions = MapConditions(wire.conditions(), conditionTexts);
  // Comes last, since it looks up the loop slot among the mapped slots and fills in a blank one.
  config.Check();
  return config;
}

OfferBatch<EndlessOfferServerConfig> EndlessOfferProtoMapper::MapConfigs(const std::string& answer) {
  return configs_.Read(OfferBatchReader::EntriesOf(answer), MapConfig);
}

EndlessOfferCursor EndlessOfferProtoMapper::MapCursor(const api::EndlessOfferData& stored) {
  // A negative cycle such as -3 becomes 0. The slot id is taken as it is, so a caller that needs a
  // listed slot passes the result through Existing.
  return {stored.current_slot_id(), std::max(stored.cycle(), 0)};
}

void EndlessOfferProtoMapper::ThrowIfEpicFailure(bool hasFailed) {
  if (hasFailed) throw base::InvalidOperation("Server returned an epic failure for the Endless Offers request.");
}

}  // namespace server
