#pragma once
#include "base/SharedTask.h"
#include "server/core/calls/INakamaClient.h"
#include "server/offers/common/OfferBatch.h"
#include "server/offers/endless/EndlessOfferServerConfig.h"

namespace server {

// Calls the server's service "EndlessOffer".
class IEndlessOffersClient : public virtual INakamaClient {
 public:
  virtual base::FreeTask<OfferBatch<EndlessOfferServerConfig>> GetConfigsAsync(std::vector<std::string> instanceIds,
                                                                               base::CancellationToken token = {}) = 0;
  // Reports the player's position in the offer, and returns the position that the server then has. If the slot id of
  // `position` is empty, only asks for the server's position. Fails with InvalidOperation if the answer reports a
  // failure.
  virtual base::FreeTask<EndlessOfferCursor> SyncAsync(std::string instanceId, EndlessOfferCursor position,
                                                       base::CancellationToken token = {}) = 0;
};

}  // namespace server
