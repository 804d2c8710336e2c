/*
 * Implements the endless offers calls on top of the shared gRPC client base, which supplies the
 * call and metadata handling.
 */
#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/offers/endless/EndlessOfferProtoMapper.h"
#include "server/offers/endless/IEndlessOffersClient.h"

namespace server {

class GrpcEndlessOffersClient : public GrpcNakamaClientBase, public IEndlessOffersClient {
 public:
  base::FreeTask<OfferBatch<EndlessOfferServerConfig>> GetConfigsAsync(std::vector<std::string> instanceIds,
                                                                       base::CancellationToken token = {}) override;
  base::FreeTask<EndlessOfferCursor> SyncAsync(std::string instanceId, EndlessOfferCursor position,
                                               base::CancellationToken token = {}) override;

 private:
  // Used by GetConfigsAsync once the answer has arrived; the sync needs only the mapper's static
  // functions.
  EndlessOfferProtoMapper mapper_;
};

}  // namespace server
