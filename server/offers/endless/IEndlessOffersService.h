#pragma once
#include "server/offers/common/IOffersService.h"
#include "server/offers/endless/EndlessOfferServerConfig.h"

namespace server {

// An offer whose slots are claimed one after another, round after round.
class IEndlessOffer : public IOffer {
 public:
  virtual const EndlessOfferServerConfig& Config() const = 0;
  virtual const std::vector<OfferProduct>& Products() const = 0;  // of all slots, in order
  virtual int CurrentCycle() const = 0;                           // from 0
  virtual bool HasBeenDisplayedOrSkipped() const = 0;             // the present slot
  virtual bool IsConfirmedByServer() const = 0;                   // until then nothing in it can be bought
};

// The player's endless offers. Found in the service registry while the module runs.
class IEndlessOffersService : public IOffersService {
 public:
  using OfferList = std::vector<std::shared_ptr<IEndlessOffer>>;
  virtual OfferList Offers() const = 0;
  virtual bool IsSnapshotConfirmedByServer() const = 0;  // and not only what the device has
};

}  // namespace server
