#pragma once
#include "server/offers/common/IOffersService.h"
#include "server/offers/single/SingleOfferServerConfig.h"

namespace server {

// An offer with one product. The remaining time and the remaining claims are kept up to date between the server's
// answers. If the offer has a relative timer (OfferTimerMode), its time begins with the first call of MarkDisplayed
// while the offer is active.
class ISingleOffer : public IOffer {
 public:
  virtual const SingleOfferServerConfig& Config() const = 0;
  virtual std::optional<double> SecondsLeft() const = 0;  // empty: it does not end, or the end is not known yet
  virtual std::optional<int> ClaimsLeft() const = 0;      // empty: no limit
  // Seconds until the next claim; empty if the player need not wait.
  virtual std::optional<double> TryGetCooldownRemaining() const = 0;
  bool LimitsAllowClaim() const { return ClaimsLeft() != 0 && !TryGetCooldownRemaining(); }
  bool CanBeClaimed() const { return State() == OfferState::Active && LimitsAllowClaim(); }
};

// The player's offers with one product. Registered in the service registry while the module runs.
class ISingleOffersService : public IOffersService {
 public:
  using OfferList = std::vector<std::shared_ptr<ISingleOffer>>;
  virtual OfferList Offers() const = 0;
  virtual void SetRewardedVideoProvider(std::shared_ptr<IOffersRewardedVideoProvider> provider) = 0;
};

}  // namespace server
