#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/offers/single/SingleOfferServerConfig.h"

// For the testers' tools that change single offers on the server. ISingleOffersDebugService is in the service registry
// while SingleOffersModule runs, if InitializeWithDebug has started the module.
namespace server {

// The player's new progress in an offer.
struct SingleOfferDebugState {
  std::optional<base::Date> FirstShownAt = {}, LastClaimedAt = {};  // empty: never
  int ClaimCount = 0;
  bool EndNow = false;
};

// Both calls fail with SingleOfferUnknownRunException if the server has no SingleOfferRunState of this player for the
// offer. The next SyncAllAsync applies the change to the game. If the change has removed the time at which the player
// first saw the offer, the game applies this only after its next start.
class ISingleOffersDebugClient : public virtual INakamaClient {
 public:
  virtual base::FreeTask<> ResetAsync(std::string instanceId, base::CancellationToken token = {}) = 0;
  virtual base::FreeTask<SingleOfferRunState> SetStateAsync(std::string instanceId, SingleOfferDebugState state,
                                                            base::CancellationToken token = {}) = 0;
};

class GrpcSingleOffersDebugClient : public GrpcNakamaClientBase, public ISingleOffersDebugClient {
 public:
  base::FreeTask<> ResetAsync(std::string instanceId, base::CancellationToken token = {}) override;

  // ---- for callers outside this game ----
  base::FreeTask<SingleOfferRunState> SetStateAsync(std::string instanceId, SingleOfferDebugState state,
                                                    base::CancellationToken token = {}) override;
};

class ISingleOffersDebugService {
 public:
  virtual ~ISingleOffersDebugService() = default;
};
class SingleOffersDebugService : public ISingleOffersDebugService {
 public:
  explicit SingleOffersDebugService(std::shared_ptr<ISingleOffersDebugClient> debugClient)
      : debugClient(base::Given(std::move(debugClient), "debugClient")) {}

  const std::shared_ptr<ISingleOffersDebugClient> debugClient;
};

}  // namespace server
