#pragma once
#include "server/offers/common/IOffersService.h"
#include "server/offers/single/SingleOfferServerConfig.h"

namespace server {

// An offer of one product. How long the player has, and how often he can claim it, goes on by itself between the
// server's answers. His time begins when he sees the offer while it is active (MarkDisplayed).
class ISingleOffer : public IOffer {
 public:
  virtual const SingleOfferServerConfig& Config() const = 0;
  virtual std::optional<double> SecondsLeft() const = 0;  // none: it does not end, or not before it was seen
  virtual std::optional<int> ClaimsLeft() const = 0;      // none: no limit
  virtual std::optional<double> TryGetCooldownRemaining() const = 0;  // seconds until it can be claimed again, if any
  bool LimitsAllowClaim() const { return ClaimsLeft() != 0 && !TryGetCooldownRemaining(); }
  bool CanBeClaimed() const { return State() == OfferState::Active && LimitsAllowClaim(); }
};

// The player's offers of one product each. Found in the service registry while the module runs.
class ISingleOffersService : public IOffersService {
 public:
  using OfferList = std::vector<std::shared_ptr<ISingleOffer>>;
  virtual OfferList Offers() const = 0;
  virtual void SetRewardedVideoProvider(std::shared_ptr<IOffersRewardedVideoProvider> provider) = 0;
};

}  // namespace server
