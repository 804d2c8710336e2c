#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/offers/endless/EndlessOfferServerConfig.h"

// For the testers' tools that change endless offers on the server. IEndlessOffersDebugService is in the service
// registry while the module runs.
namespace server {

// Both calls fail with InvalidOperation if the answer reports a failure. The next SyncAllAsync applies the change to
// the game, but only forwards: if the device has a later position, it reports that to the server. To go back, delete
// the device's data, too.
class IEndlessOffersDebugClient : public virtual INakamaClient {
 public:
  virtual base::FreeTask<> ResetAsync(std::string instanceId, base::CancellationToken token = {}) = 0;
  // Returns the server's position after the change.
  virtual base::FreeTask<EndlessOfferCursor> SetCurrentSlotAsync(std::string instanceId, EndlessOfferCursor position,
                                                                 base::CancellationToken token = {}) = 0;
};

class GrpcEndlessOffersDebugClient : public GrpcNakamaClientBase, public IEndlessOffersDebugClient {
 public:
  base::FreeTask<> ResetAsync(std::string instanceId, base::CancellationToken token = {}) override;

  // ---- for callers outside this game ----
  base::FreeTask<EndlessOfferCursor> SetCurrentSlotAsync(std::string instanceId, EndlessOfferCursor position,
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
