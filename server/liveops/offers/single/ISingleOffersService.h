#pragma once
#include <memory>

#include "server/liveops/offers/IOffer.h"
#include "server/liveops/offers/OffersResult.h"
#include "server/liveops/offers/single/SingleOfferServerConfig.h"

namespace server {

// An offer of one product. How long the player has, and how often he can claim it, goes on by itself between the
// server's answers.
class ISingleOffer : public IOffer {
 public:
  virtual const SingleOfferServerConfig& Config() const = 0;
  virtual std::optional<double> SecondsLeft() const = 0;  // none: it does not end, or not before it was seen
  virtual std::optional<int> ClaimsLeft() const = 0;      // none: no limit
  virtual double CooldownRemaining() const = 0;           // seconds until it can be claimed again
  bool CanBeClaimed() const { return State() == OfferState::Active && ClaimsLeft() != 0 && CooldownRemaining() <= 0; }
};

// The player's offers of one product each. Found in the service registry while the module runs. Those of the last
// sign-in are there again after a start, also without a network. Main thread.
class ISingleOffersService {
 public:
  using OfferList = std::vector<std::shared_ptr<ISingleOffer>>;
  virtual ~ISingleOffersService() = default;
  virtual OfferList Offers() const = 0;

  // Asks the server, and reports what it has not heard of yet. Done after each sign-in by itself.
  virtual base::SharedTask<sdk::Result<OffersSyncAllResult, OffersError>> SyncAllAsync(
      base::CancellationToken token = {}) = 0;
  virtual void MarkDisplayed(const std::string& offerId) = 0;  // the player sees it, which may start its time
  // Claims a free offer. The rewards are the player's as soon as this succeeds: give them at once. The server hears of
  // the claim sooner or later, also when the game is killed, and counts it once.
  virtual base::SharedTask<sdk::Result<OfferProduct, OffersError>> ClaimAsync(std::string offerId) = 0;

  base::SharedEvent<void()> OnInitialized{"OnInitialized"};      // the first offers are there
  base::SharedEvent<void()> OnOffersChanged{"OnOffersChanged"};  // others than before
};

}  // namespace server
