#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/offers/single/SingleOfferServerConfig.h"

// For tools of testers, which change single offers on the server. Found in the service registry while the module runs,
// when it was started with it.
namespace server {

// What the player's run of an offer shall be.
struct SingleOfferDebugState {
  std::optional<base::Date> FirstShownAt = {}, LastClaimedAt = {};  // none: never
  int ClaimCount = 0;
  bool EndNow = false;
};

// Both calls fail with SingleOfferUnknownRunException when the server has no run of the offer. The game hears of the
// change with its next SyncAllAsync; that nobody has seen the offer, with its next start.
class ISingleOffersDebugClient : public virtual INakamaClient {
 public:
  virtual base::SharedTask<> ResetAsync(std::string instanceId, base::CancellationToken token = {}) = 0;
  virtual base::SharedTask<SingleOfferRunState> SetStateAsync(std::string instanceId, SingleOfferDebugState state,
                                                              base::CancellationToken token = {}) = 0;
};

class GrpcSingleOffersDebugClient : public GrpcNakamaClientBase, public ISingleOffersDebugClient {
 public:
  base::SharedTask<> ResetAsync(std::string instanceId, base::CancellationToken token = {}) override;
  base::SharedTask<SingleOfferRunState> SetStateAsync(std::string instanceId, SingleOfferDebugState state,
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
