/*
 * Implements the settings request on the shared gRPC client base; it keeps no state of its own
 * between fetches.
 */
#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/offers/remoteconfig/IRemoteConfigClient.h"

namespace server {

class GrpcRemoteConfigClient : public GrpcNakamaClientBase, public IRemoteConfigClient {
 public:
  base::FreeTask<RemoteConfigFetchResult> GetAsync(std::map<std::string, std::string> knownVersions,
                                                   base::CancellationToken token) override;
};

}  // namespace server
