#pragma once
#include "base/SharedTask.h"
#include "server/core/calls/INakamaClient.h"
#include "server/offers/common/OfferBatch.h"
#include "server/offers/endless/EndlessOfferServerConfig.h"

namespace server {

// The calls of the server's service "EndlessOffer".
class IEndlessOffersClient : public virtual INakamaClient {
 public:
  virtual base::SharedTask<OfferBatch<EndlessOfferServerConfig>> GetConfigsAsync(
      std::vector<std::string> instanceIds, base::CancellationToken token = {}) = 0;
  // Reports a position and gives the one that the server has then; without a slot it only asks. Fails with
  // InvalidOperation when the server has failed.
  virtual base::SharedTask<EndlessOfferCursor> SyncAsync(std::string instanceId, EndlessOfferCursor position,
                                                         base::CancellationToken token = {}) = 0;
};

}  // namespace server
