#pragma once
#include <functional>

#include "server/liveops/IFeatureInstanceService.h"
#include "server/liveops/LiveOpsRetry.h"
#include "server/offers/common/OfferInstance.h"
#include "server/offers/common/OfferStore.h"
#include "server/offers/common/OffersResult.h"

namespace server {

// Asks the server for one kind of offers. What comes for a player who has gone meanwhile, or after something newer, is
// dropped. Main thread.
class OffersSynchronizer : public std::enable_shared_from_this<OffersSynchronizer> {
 public:
  using Result = sdk::Result<OffersSyncAllResult, OffersError>;
  struct Needs {
    std::string featureId;  // "single_offer"
    std::shared_ptr<IFeatureInstanceService> instances;
    std::shared_ptr<OfferStore> store;
    std::function<std::string()> getUserId;  // empty when nobody is signed in
  };
  explicit OffersSynchronizer(Needs needs) : needs_(std::move(needs)) {}

  // Reads on any thread what the server has for the player's instances, a second time when that fails.
  template <class Found>
  using Read = std::function<base::SharedTask<Found>(std::vector<OfferInstance>, base::CancellationToken)>;

  // `adopt` makes offers of it, on the main thread, and is not called for what is dropped.
  template <class Found>
  base::SharedTask<Result> SyncAsync(Read<Found> read, std::function<OffersSyncAllResult(const Found&)> adopt,
                                     base::CancellationToken token) {
    const Pass pass = Begin();
    const auto ask = [needs = needs_, read](base::CancellationToken stop) {
      return ReadAsync<Found>(needs, read, stop);
    };
    const auto found = co_await LiveOpsRetry::ExecuteAsync<Found, OffersError>(ask, RetryOnce(), token);
    if (found.IsFailure()) co_return found.GetError();
    if (!TryEnd(pass)) co_return OffersSyncAllResult{OffersSyncAllStatus::BindingsDropped};
    co_return adopt(found.Value());
  }
  void Close() { isClosed_ = true; }

 private:
  struct Pass {
    int number;
    std::string userId;
    std::int64_t generation;
  };
  Pass Begin() { return {++lastPass_, needs_.getUserId(), needs_.store->Generation()}; }
  bool TryEnd(const Pass& pass);
  LiveOpsRetryPolicy RetryOnce() const;
  static base::SharedTask<std::vector<OfferInstance>> ListAsync(Needs needs, base::CancellationToken token);

  template <class Found>
  static base::SharedTask<Found> ReadAsync(Needs needs, Read<Found> read, base::CancellationToken token) {
    co_return co_await read(co_await ListAsync(needs, token).Anywhere(), token).Anywhere();
  }

  const Needs needs_;
  int lastPass_ = 0, adoptedPass_ = 0;
  bool isClosed_ = false;
};

}  // namespace server
