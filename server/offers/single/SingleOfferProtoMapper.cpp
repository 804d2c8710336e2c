/*
 * Turns the protobuf bytes of single offers into the game's own configurations and run states, and
 * throws for whatever it cannot represent. A whole answer goes to an OfferBatchReader together
 * with the function that maps one entry; that function parses the bytes, translates the fields and
 * ends with Check. The answer to a write joins the same path: MapWrittenState serializes its state
 * again and passes it to MapRunState, so states that were read and states that were written meet
 * the same rules.
 */
#include "server/offers/single/SingleOfferProtoMapper.h"

#include "server/offers/common/OfferWire.h"
#include "server/wire/single_offer.pb.h"

namespace server {
namespace api = nakama::api;
using Entry = OfferBatchReader::Entry;

template <class Wire>
static Wire Parse(const Entry& entry) {
  // Protobuf accepts empty bytes as a message with default values if no field is required, so a
  // successful parse does not prove that the server has sent anything. The tests after the parse
  // have to catch that.
  Wire wire;
  if (wire.ParseFromString(entry.Message)) return wire;
  throw base::InvalidData("Single offer '" + entry.InstanceId + "' cannot be read.");
}

// ---- configurations ----

static OfferPrice MapPrice(const std::string& id, const api::SingleOfferServerConfig& wire) {
  // Free and video offers get an empty product id; a paid one must resolve to a product. The id
  // serves the error texts alone.
  switch (wire.cost_type()) {
    case api::SINGLE_OFFER_COST_FREE:
      return {OfferPriceType::Free, ""};
    case api::SINGLE_OFFER_COST_REWARDED_VIDEO:
      return {OfferPriceType::RewardedVideo, ""};
    case api::SINGLE_OFFER_COST_PAID:
      return {OfferPriceType::Iap, ResolveProductId(wire, "Single offer '" + id + "'")};
    // Also reached by a cost type that was added to the protocol after this build. Failing here
    // keeps such an offer from appearing with a wrong price.
    default:
      throw base::NotSupported(base::Format("Single offer '{}' has an unspecified or unrecognized cost type ('{}').",
                                            id, WireName(wire.cost_type(), api::SingleOfferCost_Name)));
  }
}

static OfferTimerMode MapTimerMode(const std::string& id, api::SingleOfferTimerMode wire) {
  if (wire == api::SINGLE_OFFER_TIMER_MODE_ABSOLUTE) return OfferTimerMode::Absolute;
  if (wire == api::SINGLE_OFFER_TIMER_MODE_RELATIVE) return OfferTimerMode::Relative;
  throw base::NotSupported(base::Format("Single offer '{}' has an unspecified or unrecognized timer mode ('{}').", id,
                                        WireName(wire, api::SingleOfferTimerMode_Name)));
}

static constexpr OfferConditionTexts conditionTexts{
    .noField = "Single offer condition rule has no field name.",
    .noNumber = "Single offer condition '{}' has a non-numeric value ('{}'); only numeric comparisons are supported.",
    .noOperator = "Single offer condition '{}' has an unspecified or unrecognized operator ('{}').",
    .noJoin = "Single offer condition group has an unrecognized join ('{}').",
};

static OfferConditionGroup MapGroup(const api::SingleOfferConditionGroup& wire) {
  const OfferConditionGroup group = MapConditions(wire, conditionTexts);
  // A join matters as soon as there is a rule, even a single one: no rules and no join is returned
  // as it is, while one rule without a join throws.
  if (!group.Rules.empty() && group.Join == OfferConditionJoin::Unspecified) {
    throw base::InvalidOperation(
        base::Format("Single offer condition group carries {} rule(s) but no join (AND or OR).", group.Rules.size()));
  }
  return group;
}

static SingleOfferServerConfig MapConfig(const Entry& entry) {
  const auto wire = Parse<api::SingleOfferServerConfig>(entry);
  SingleOfferServerConfig config;
  config.Product = {"", MapPrice(entry.InstanceId, wire), CopyMap(wire.rewards()), CopyMap(wire.presentation()),
                    CopyMap(wire.custom_data())};
  config.TimerMode = MapTimerMode(entry.InstanceId, wire.timer_mode());
  // Copied for both timer modes, so that Check can compare the two: an absolute timer that arrives
  // with 3600 seconds is rejected there instead of losing its duration silently.
  config.RelativeDuration = wire.relative_duration_seconds();
  config.Triggers = {wire.triggers().begin(), wire.triggers().end()};
  config.Conditions = MapGroup(wire.conditions());
  // Presence decides here, not the value. An absent limit stays empty and means no limit, while a
  // limit sent as 0 is copied and then rejected by Check.
  if (wire.has_claim_limit()) config.ClaimLimit = wire.claim_limit();
  if (wire.has_cooldown_after_claim_seconds()) config.CooldownAfterClaim = wire.cooldown_after_claim_seconds();
  config.Check();
  return config;
}

// ---- run states ----

static base::Date FromUnix(std::int64_t seconds) {
  constexpr std::int64_t first = -62135596800, last = 253402300799;  // the years 1 to 9999
  // Both ends are included: 253402300799 is converted, 253402300800 throws.
  if (seconds >= first && seconds <= last) return base::Date::FromUnixSeconds(seconds);
  throw base::ArgumentRangeError("The date is not between the years 1 and 9999.", "seconds", std::to_string(seconds));
}

SingleOfferRunState SingleOfferProtoMapper::MapRunState(const Entry& entry) {
  const auto wire = Parse<api::SingleOfferRunState>(entry);
  // Tested before the conversion, because an unset number reads as 0, and FromUnix would accept
  // that as the start of 1970.
  if (wire.server_time_unix() <= 0) {
    throw base::InvalidOperation("Single offer '" + entry.InstanceId + "' run state has no server time.");
  }
  SingleOfferRunState state;
  // An absent time means that the event has not happened. Without the test for presence, an offer
  // that was never shown would seem to be first shown in 1970.
  if (wire.has_first_shown_unix()) state.FirstShownAt = FromUnix(wire.first_shown_unix());
  if (wire.has_expires_at_unix()) state.ExpiresAt = FromUnix(wire.expires_at_unix());
  if (wire.has_last_claim_unix()) state.LastClaimedAt = FromUnix(wire.last_claim_unix());
  state.HasEnded = wire.has_ended();
  state.ServerTime = FromUnix(wire.server_time_unix());
  state.ClaimCount = wire.claim_count();
  state.Check();
  return state;
}

void SingleOfferProtoMapper::RequireInstanceId(const std::string& instanceId) {
  if (instanceId.empty()) throw base::ArgumentError("An instance id is required.", "instanceId");
}
// Turns a flag in an otherwise successful answer into an exception with its own type.
// SingleOffersService relies on that type to tell a run that is gone from a failure worth a retry.
void SingleOfferProtoMapper::ThrowIfEpicFailure(const std::string& instanceId, bool hasFailed) {
  if (hasFailed) throw SingleOfferUnknownRunException(instanceId);
}
void SingleOfferProtoMapper::ThrowNoState(const std::string& instanceId, const char* endpoint) {
  throw base::InvalidOperation(
      base::Format("{} succeeded for instance '{}' but returned no run state.", endpoint, instanceId));
}

// ---- whole answers ----

SingleOffersConfigsResult SingleOfferProtoMapper::MapConfigs(const OfferBatchReader::Entries& answer) {
  // The service looks up each instance in the result's Values, and asks ReasonOf about those it
  // does not find.
  return configs_.Read(answer, MapConfig);
}
SingleOffersStatesResult SingleOfferProtoMapper::MapStates(const OfferBatchReader::Entries& answer) {
  return states_.Read(answer, MapRunState);
}

}  // namespace server
