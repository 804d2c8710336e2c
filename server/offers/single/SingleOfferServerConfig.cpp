/*
 * Holds the rules that a single offer's configuration and run state must meet, and lists their
 * fields for base::Record. Each Check throws at the first broken rule and changes nothing. The
 * checks run on values from the server and again on records restored from the device, where a
 * record that fails is dropped; a stricter rule therefore also discards offers that are already
 * stored.
 */
#include "server/offers/single/SingleOfferServerConfig.h"

#include "base/Errors.h"

namespace server {
ENUM_NAMES(OfferTimerMode, Unspecified, Absolute, Relative)
RECORD_FIELDS(SingleOfferServerConfig, Product, TimerMode, RelativeDuration, ClaimLimit, CooldownAfterClaim,
              ConfigVersion, PostFinishRetention, Triggers, Conditions)
RECORD_FIELDS(SingleOfferRunState, FirstShownAt, ExpiresAt, HasEnded, ServerTime, ClaimCount, LastClaimedAt)

static void CheckPositive(std::optional<int> value, const char* text, const char* parameter) {
  // An empty value passes, 0 does not: "no limit" is expressed by leaving the value out. A plain
  // int converts to a filled optional, so RelativeDuration can be checked here too, and its
  // default of 0 fails.
  if (value && *value <= 0) throw base::ArgumentRangeError(text, parameter, std::to_string(*value));
}

// Checks the fields in this order; the first fault is the one that gets logged.
void SingleOfferServerConfig::Check() const {
  Product.CheckPrice();
  if (TimerMode != OfferTimerMode::Absolute && TimerMode != OfferTimerMode::Relative) {
    throw base::ArgumentRangeError("A timer mode is required.", "timerMode", base::NameOf(TimerMode));
  }
  // Any value but 0 is refused, negative ones included.
  if (TimerMode == OfferTimerMode::Absolute && RelativeDuration != 0) {
    throw base::ArgumentError("An absolute timer cannot declare a relative duration.", "relativeDuration");
  }
  if (TimerMode == OfferTimerMode::Relative) {
    CheckPositive(RelativeDuration, "A relative timer requires a positive duration.", "relativeDuration");
  }
  if (ConfigVersion < 0) {
    throw base::ArgumentRangeError("A version cannot be negative.", "configVersion", std::to_string(ConfigVersion));
  }
  CheckPositive(PostFinishRetention, "A retention must be positive, or null for no limit.", "postFinishRetention");
  CheckPositive(ClaimLimit, "A claim limit must be positive, or null for no limit.", "claimLimit");
  CheckPositive(CooldownAfterClaim, "A cooldown must be positive, or null for none.", "cooldownAfterClaim");
  CheckOfferTriggers(Triggers);
  Conditions.Check();
  CheckOfferRewards(Product.ConfiguredRewards, "rewards");
}

void SingleOfferRunState::Check() const {
  if (ServerTime == base::Date()) throw base::ArgumentError("The server's time is required.", "serverTime");
  // An end is sent only after the player has seen the offer, so an expiry without a first display
  // contradicts itself. The reverse, shown but without an expiry, is accepted.
  if (ExpiresAt && !FirstShownAt) {
    throw base::ArgumentError("A run that was never shown cannot have an expiry.", "expiresAt");
  }
  if (ClaimCount < 0) {
    throw base::ArgumentRangeError("A claim count cannot be negative.", "claimCount", std::to_string(ClaimCount));
  }
}

}  // namespace server
