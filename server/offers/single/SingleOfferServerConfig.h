#pragma once
#include <optional>

#include "server/offers/common/IOfferServerConfig.h"
#include "server/offers/common/OfferConditions.h"
#include "server/offers/common/OfferProduct.h"
#include "server/offers/common/OfferRun.h"

// The server's description of an offer with one product. The field names are part of the files on the device.
namespace server {

// Absolute: the offer ends at the same time for all players. Relative: it ends some time after the player has first
// seen it. In both cases the server sends the end, but only after the player has seen the offer.
enum class OfferTimerMode { Unspecified = 0, Absolute = 1, Relative = 2 };
const base::EnumNames& NamesOf(OfferTimerMode);

struct SingleOfferServerConfig : IOfferServerConfig {
  OfferProduct Product;
  OfferTimerMode TimerMode = OfferTimerMode::Unspecified;
  int RelativeDuration = 0;               // seconds; 0 for an absolute timer
  std::optional<int> ClaimLimit;          // empty: no limit
  std::optional<int> CooldownAfterClaim;  // seconds; empty: no wait
  int ConfigVersion = 0;
  // How many seconds the game may still show the offer after its end; empty: no limit.
  std::optional<int> PostFinishRetention;
  std::vector<std::string> Triggers;  // moments at which the game shows the offer
  OfferConditionGroup Conditions;
  const std::map<std::string, std::string>& Presentation() const { return Product.Presentation; }
  const std::map<std::string, std::string>& Meta() const { return Product.Meta; }
  bool operator==(const SingleOfferServerConfig&) const = default;
  static const base::Record& Fields();
  void Check() const;  // throws base::ArgumentError if the configuration is invalid
};

// The player's run of the offer: when the offer was first shown and when it ends for this player, and the player's
// claims.
struct SingleOfferRunState : OfferRunTiming {
  int ClaimCount = 0;
  std::optional<base::Date> LastClaimedAt;
  static const base::Record& Fields();
  void Check() const;  // throws base::ArgumentError if the state is invalid
};

}  // namespace server
