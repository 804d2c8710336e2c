#pragma once
#include "server/core/calls/Calls.h"
#include "server/presence/IPresenceStreamClient.h"

namespace server {

// A presence stream over the connection to the server. Its PresenceStreamExceptions say whether the server has refused
// the stream or the connection has failed.
class GrpcPresenceStreamConnection : public IPresenceStreamConnection,
                                     public std::enable_shared_from_this<GrpcPresenceStreamConnection> {
 public:
  explicit GrpcPresenceStreamConnection(std::shared_ptr<IDuplexCall> call)
      : call_(base::Given(std::move(call), "call")) {}

  base::SharedTask<> SendUpdateAsync(PresenceSnapshot presence, std::string installationIdMutex,
                                     base::CancellationToken token) override;
  base::SharedTask<> SendPongAsync(base::CancellationToken token) override;
  base::FreeTask<std::optional<PresenceStreamMessage>> ReadAsync(base::CancellationToken token) override;
  base::FreeTask<> CompleteAsync() override;
  void Dispose() override { call_->Dispose(); }

 private:
  base::FreeTask<> WriteAsync(Message message, base::CancellationToken token);
  const std::shared_ptr<IDuplexCall> call_;
};

}  // namespace server
