#pragma once
#include <optional>

#include "server/offers/common/IOfferServerConfig.h"
#include "server/offers/common/OfferConditions.h"
#include "server/offers/common/OfferProduct.h"
#include "server/offers/common/OfferRun.h"

// What the server tells about an offer of one product. The names of the fields are in files on the device.
namespace server {

// Absolute: the offer ends for everybody at once. Relative: it ends some time after the player first saw it. Either way
// the server says when.
enum class OfferTimerMode { Unspecified = 0, Absolute = 1, Relative = 2 };
const base::EnumNames& NamesOf(OfferTimerMode);

struct SingleOfferServerConfig : IOfferServerConfig {
  OfferProduct Product;
  OfferTimerMode TimerMode = OfferTimerMode::Unspecified;
  int RelativeDuration = 0;               // seconds; 0 for an absolute timer
  std::optional<int> ClaimLimit;          // none: no limit
  std::optional<int> CooldownAfterClaim;  // seconds; none: at once again
  int ConfigVersion = 0;
  std::optional<int> PostFinishRetention;  // seconds that the game may still show it when it has ended; none: no limit
  std::vector<std::string> Triggers;       // when the game shows it
  OfferConditionGroup Conditions;
  const std::map<std::string, std::string>& Presentation() const { return Product.Presentation; }
  const std::map<std::string, std::string>& Meta() const { return Product.Meta; }
  bool operator==(const SingleOfferServerConfig&) const = default;
  static const base::Record& Fields();
  void Check() const;  // throws base::ArgumentError when it is no use
};

// How far the player is with it.
struct SingleOfferRunState : OfferRunTiming {
  int ClaimCount = 0;
  std::optional<base::Date> LastClaimedAt;
  static const base::Record& Fields();
  void Check() const;  // throws base::ArgumentError when it is no use
};

}  // namespace server
