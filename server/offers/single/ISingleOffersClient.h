#pragma once
#include "base/SharedTask.h"
#include "server/core/calls/INakamaClient.h"
#include "server/offers/single/SingleOfferProtoMapper.h"

namespace server {

// Calls the server's service "SingleOffer".
class ISingleOffersClient : public virtual INakamaClient {
 public:
  virtual base::FreeTask<SingleOffersConfigsResult> GetConfigsAsync(std::vector<std::string> instanceIds,
                                                                    base::CancellationToken token = {}) = 0;
  virtual base::FreeTask<SingleOffersStatesResult> GetStatesAsync(std::vector<std::string> instanceIds,
                                                                  base::CancellationToken token = {}) = 0;
  // MarkShownAsync and RecordClaimAsync fail with SingleOfferUnknownRunException if the server has no
  // SingleOfferRunState of this player for the offer.
  virtual base::FreeTask<SingleOfferRunState> MarkShownAsync(std::string instanceId,
                                                             base::CancellationToken token = {}) = 0;
  // Reports a claim. The server counts each claim id once.
  virtual base::FreeTask<SingleOfferRunState> RecordClaimAsync(std::string instanceId, std::string claimId,
                                                               std::string productId,
                                                               base::CancellationToken token = {}) = 0;
};

}  // namespace server
