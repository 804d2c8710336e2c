#pragma once
#include <memory>
#include <string>

#include "base/SharedEvent.h"
#include "server/offers/common/OfferInstance.h"
#include "server/offers/common/OfferProduct.h"

namespace server {

// An offer to the player: free, for money, or for watching a video. The server decides which offers there are. Each
// offer belongs to a feature instance, which is one scheduled period of the offer. Main thread only.
class IOffer : public std::enable_shared_from_this<IOffer> {
 public:
  virtual ~IOffer() = default;
  virtual const std::string& OfferId() const = 0;
  virtual const std::string& InstanceId() const = 0;
  virtual OfferState State() const = 0;
  virtual const OfferProduct& Product() const = 0;  // the product that can be claimed next

  base::SharedEvent<void(IOffer&)> OnUpdated{"OnUpdated"};
};

}  // namespace server
