/*
 * Declares one client that offers both single pings and streams, on top of the common gRPC base.
 * Streams have an interface of their own, so code that needs only pings need not know of them.
 */
#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/presence/IPresenceClient.h"
#include "server/presence/IPresenceStreamClient.h"

namespace server {

class GrpcPresenceClient : public IPresenceClient, public IPresenceStreamClient, public GrpcNakamaClientBase {
 public:
  base::FreeTask<PresencePingResult> PresencePingAsync(PresenceSnapshot presence, std::string installationIdMutex,
                                                       base::CancellationToken token) override;
  std::shared_ptr<IPresenceStreamConnection> ConnectPresenceStream(base::CancellationToken token) override;
};

}  // namespace server
