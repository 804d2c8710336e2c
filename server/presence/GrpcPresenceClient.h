#pragma once
#include "server/core/GrpcNakamaClientBase.h"
#include "server/presence/IPresenceClient.h"

namespace server {

class GrpcPresenceClient : public IPresenceClient, public GrpcNakamaClientBase {
 public:
  base::SharedTask<std::int64_t> PresencePingAsync(PresenceRef presence, std::string installationId,
                                                   base::CancellationToken token) override;
  std::shared_ptr<IPresenceStreamConnection> ConnectPresenceStream(base::CancellationToken token) override;

 private:
  class Connection;
};

}  // namespace server
