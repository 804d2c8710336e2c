#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/offers/endless/EndlessOfferServerConfig.h"

// For tools of testers, which change endless offers on the server. Found in the service registry while the module runs.
namespace server {

// Both calls fail with InvalidOperation when the server has failed. The game follows with its next SyncAllAsync, but
// only forwards: a device that is further tells the server so. To go back, empty the device, too.
class IEndlessOffersDebugClient : public virtual INakamaClient {
 public:
  virtual base::SharedTask<> ResetAsync(std::string instanceId, base::CancellationToken token = {}) = 0;
  // Gives the position that the server has then.
  virtual base::SharedTask<EndlessOfferCursor> SetCurrentSlotAsync(std::string instanceId, EndlessOfferCursor position,
                                                                   base::CancellationToken token = {}) = 0;
};

class GrpcEndlessOffersDebugClient : public GrpcNakamaClientBase, public IEndlessOffersDebugClient {
 public:
  base::SharedTask<> ResetAsync(std::string instanceId, base::CancellationToken token = {}) override;
  base::SharedTask<EndlessOfferCursor> SetCurrentSlotAsync(std::string instanceId, EndlessOfferCursor position,
                                                           base::CancellationToken token = {}) override;
};

class IEndlessOffersDebugService {
 public:
  virtual ~IEndlessOffersDebugService() = default;
};
class EndlessOffersDebugService : public IEndlessOffersDebugService {
 public:
  explicit EndlessOffersDebugService(std::shared_ptr<IEndlessOffersDebugClient> debugClient)
      : debugClient(base::Given(std::move(debugClient), "debugClient")) {}

  const std::shared_ptr<IEndlessOffersDebugClient> debugClient;
};

}  // namespace server
