#pragma once
#include "server/offers/common/IOffersService.h"
#include "server/offers/endless/EndlessOfferServerConfig.h"

namespace server {

// An offer whose slots are claimed one after another. After the last slot, the next round begins at the slot
// `Config().LoopReturnSlotId`.
class IEndlessOffer : public IOffer {
 public:
  virtual const EndlessOfferServerConfig& Config() const = 0;
  virtual const std::vector<OfferProduct>& Products() const = 0;  // one product for each slot, in order
  virtual int CurrentCycle() const = 0;                           // the number of the round, from 0
  virtual bool HasBeenDisplayedOrSkipped() const = 0;             // true once MarkDisplayed was called for Product()
  virtual bool IsConfirmedByServer() const = 0;                   // until then only free products can be claimed
};

// The player's endless offers. Registered in the service registry while the module runs.
class IEndlessOffersService : public IOffersService {
 public:
  using OfferList = std::vector<std::shared_ptr<IEndlessOffer>>;
  virtual OfferList Offers() const = 0;
  virtual bool IsSnapshotConfirmedByServer() const = 0;  // whether all offers are confirmed; true if there are none
};

}  // namespace server
