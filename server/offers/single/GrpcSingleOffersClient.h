/*
 * Implements ISingleOffersClient on top of the shared gRPC client base, from which it takes the
 * sending of calls and the user's metadata. It keeps no offers between calls; each method sends
 * one request and returns the mapped answer.
 */
#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/offers/single/ISingleOffersClient.h"

namespace server {

class GrpcSingleOffersClient : public GrpcNakamaClientBase, public ISingleOffersClient {
 public:
  base::FreeTask<SingleOffersConfigsResult> GetConfigsAsync(std::vector<std::string> instanceIds,
                                                            base::CancellationToken token = {}) override;
  base::FreeTask<SingleOffersStatesResult> GetStatesAsync(std::vector<std::string> instanceIds,
                                                          base::CancellationToken token = {}) override;
  base::FreeTask<SingleOfferRunState> MarkShownAsync(std::string instanceId,
                                                     base::CancellationToken token = {}) override;
  base::FreeTask<SingleOfferRunState> RecordClaimAsync(std::string instanceId, std::string claimId,
                                                       std::string productId,
                                                       base::CancellationToken token = {}) override;

 private:
  // Used by the two batch reads. The writes call static functions of its class instead.
  SingleOfferProtoMapper mapper_;
};

}  // namespace server
