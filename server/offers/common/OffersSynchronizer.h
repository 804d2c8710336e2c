#pragma once
#include <functional>

#include "server/liveops/IFeatureInstanceService.h"
#include "server/liveops/LiveOpsRetry.h"
#include "server/offers/common/OfferInstance.h"
#include "server/offers/common/OfferStore.h"
#include "server/offers/common/OffersResult.h"

namespace server {

// Asks the server for one kind of offers. Simultaneous calls share one answer. Answers for a player who has left are
// dropped. Main thread only.
class OffersSynchronizer : public std::enable_shared_from_this<OffersSynchronizer> {
 public:
  using Result = sdk::Result<OffersSyncAllResult, OffersError>;
  struct Needs {
    std::string featureId;  // "single_offer"
    std::shared_ptr<IFeatureInstanceService> instances;
    std::shared_ptr<OfferStore> store;
    std::function<std::string()> getUserId;  // returns empty if no player is signed in
  };
  explicit OffersSynchronizer(Needs needs) : needs_(std::move(needs)) {}

  // Reads the server's data for the player's instances, on any thread. Called a second time if it fails.
  template <class Found>
  using Read = std::function<base::SharedTask<Found>(std::vector<OfferInstance>, base::CancellationToken)>;

  // `adopt` turns the data into offers. It is called on the main thread, and not for dropped answers.
  template <class Found>
  base::SharedTask<Result> SyncAsync(Read<Found> read, std::function<OffersSyncAllResult(const Found&)> adopt,
                                     base::CancellationToken token) {
    while (pass_ && !pass_.HasEnded() && passUserId_ == needs_.getUserId()) {
      const base::SharedTask<Result> shared = pass_, waiting = base::UnlessCancelled(shared, token);
      co_await base::Settled(waiting);
      if (!waiting.HasSucceeded()) co_return sdk::Error(OffersError::Cancelled, waiting.Failure());
      if (shared.Result().GetError().GetCode() != OffersError::Cancelled) co_return shared.Result();
    }  // the caller that started the shared pass has cancelled it: start a new one
    passUserId_ = needs_.getUserId();
    pass_ = RunPassAsync<Found>(std::move(read), std::move(adopt), std::move(token));
    co_return co_await pass_;
  }
  void Close() { isClosed_ = true; }
  // Whether the clock was corrected since the latest offers were requested, so that their ends are wrong.
  bool HasTimeMoved() const;

 private:
  template <class Found>
  base::SharedTask<Result> RunPassAsync(Read<Found> read, std::function<OffersSyncAllResult(const Found&)> adopt,
                                        base::CancellationToken token) {
    const std::string userId = passUserId_;
    const auto ask = [needs = needs_, read](base::CancellationToken stop) {
      return ReadAsync<Found>(needs, read, stop);
    };
    for (const bool isLast : {false, true}) {
      const std::int64_t generation = needs_.store->InvalidationGeneration();
      const base::Date timeAtBoot = TimeAtBoot();
      const auto found = co_await LiveOpsRetry::ExecuteAsync<Found, OffersError>(ask, RetryOnce(), token);
      if (found.IsFailure()) co_return found.GetError();
      if (isClosed_ || userId != needs_.getUserId()) break;
      // The storage has just dropped the data of an earlier player.
      if (generation != needs_.store->InvalidationGeneration()) continue;
      timeAtPass_ = timeAtBoot;
      if (isLast || !HasTimeMoved()) co_return adopt(found.Value());
    }
    co_return OffersSyncAllResult{OffersSyncAllStatus::BindingsDropped};
  }
  LiveOpsRetryPolicy RetryOnce() const;
  static base::Date TimeAtBoot();  // when the device was started, by OfferTime; changes only if the clock is corrected
  static base::FreeTask<std::vector<OfferInstance>> ListAsync(Needs needs, base::CancellationToken token);

  template <class Found>
  static base::FreeTask<Found> ReadAsync(Needs needs, Read<Found> read, base::CancellationToken token) {
    co_return co_await read(co_await ListAsync(needs, token), token);
  }

  const Needs needs_;
  base::SharedTask<Result> pass_;
  std::string passUserId_;
  std::optional<base::Date> timeAtPass_;  // TimeAtBoot when the latest offers were requested
  bool isClosed_ = false;
};

}  // namespace server
