#pragma once
#include <functional>
#include <optional>

#include "sdk/core/ConnectivityService.h"
#include "sdk/core/ITrustedTimeService.h"
#include "sdk/core/SettingsAsset.h"
#include "server/liveops/LiveOpsContainerHandler.h"
#include "server/liveops/battlepass/BattlePassDataCache.h"
#include "server/liveops/battlepass/BattlePassTrackerRegistry.h"
#include "server/liveops/battlepass/BattlePassUnlockRetryPolicy.h"
#include "server/liveops/battlepass/IBattlePassClient.h"
#include "server/liveops/battlepass/IBattlePassService.h"

namespace server {

// Shared by all containers of a service. `client` and `isOnlineReady` are required, the others may be null.
struct BattlePassNeeds {
  std::shared_ptr<IBattlePassClient> client;
  std::function<bool()> isOnlineReady;
  std::shared_ptr<sdk::IConnectivityService> connectivity = {};
  std::shared_ptr<sdk::ITrustedTimeService> trustedTime = {};
  std::function<std::string(const std::string& containerId)> featureInstanceOf = {};  // for analytics
  std::shared_ptr<BattlePassTrackerRegistry> trackers = {};                           // receives new steps
  std::string premiumTrackId = BattlePassStepReachedPayloadBuilder::ResolvePremiumTrackId(
      sdk::SettingsAsset::Load<BattlePassSettingsAsset>().get());
  // Seconds to wait before a call is repeated. The first repetition is attempt 1. Null: as in
  // BattlePassUnlockRetryPolicy.
  std::function<double(int attempt)> delayBeforeAttempt = {};
};

// Syncs one container, stores its latest state on the device, and sends unlocks that the server has not confirmed.
// Created by the service when the caches are loaded; starts with the stored state.
class BattlePassContainerHandler
    : public LiveOpsContainerHandler<IBattlePassContainer, BattlePassDataCache, BattlePassSyncResult, BattlePassError> {
 public:
  using Discarded = std::vector<BattlePassDiscardedUnlock>;
  BattlePassContainerHandler(IBattlePassService::Mapping mapping, std::shared_ptr<const BattlePassNeeds> needs,
                             std::shared_ptr<LiveOpsCaches> caches,
                             std::function<void(const BattlePassDiscardedUnlock&)> reportDiscarded);

  const std::string& BackendInstanceId() const override { return instanceId_; }
  bool HasSyncedOnce() const override;
  void SetCurrentData(BattlePassData data) override { Keep(std::move(data)); }
  base::FreeTask<Result> SyncAsync(std::map<std::string, int> balance, base::CancellationToken token) override;
  // Syncs before a sign-out, with the latest balance that the game has passed to the other SyncAsync, if the server has
  // not confirmed this balance yet. Sends each unlock only once, so that a failing unlock leaves time for the sync.
  base::FreeTask<Result> SyncAsync(base::CancellationToken token);
  bool HasUntoldChanges() const;  // whether a claim, a balance or an unlock is unconfirmed
  // Call after this handler has replaced `earlier`: keeps its unconfirmed balance, if the season and the player are the
  // same.
  void KeepBalanceOf(const BattlePassContainerHandler& earlier);

  void Shutdown();                         // removes all subscribers; CurrentData is null from then on
  std::atomic<bool> WasAnnounced = false;  // set by the service when it has announced this container as ready

 private:
  using Answer = std::optional<BattlePassData>;
  using Steps = std::vector<std::pair<std::string, int>>;  // track id and step
  using Balance = std::shared_ptr<const std::map<std::string, int>>;
  base::FreeTask<Result> SyncAsync(Balance balance, int unlockAttempts, base::CancellationToken token);
  base::FreeTask<Answer> AskServerAsync(std::map<std::string, int> balance, base::CancellationToken token);
  // `isSync` is false for the answer to an unlock, since that request did not report the claims.
  Result ApplySyncedData(Answer data, int question, bool isSync);
  Data Apply(BattlePassData data, int question, bool isSync);
  Steps NewSteps(const BattlePassData& data);
  void ReportSteps(const BattlePassData& data, const Steps& steps) const;

  base::FreeTask<> RecoverPendingUnlocksAsync(int attempts, base::CancellationToken token);
  Discarded QuarantineForeignInstanceUnlocks();
  Discarded DiscardRefused(const PendingTrackUnlock& unlock);
  base::FreeTask<> WriteAndReportAsync(Discarded discarded);
  base::FreeTask<> ReplayPendingUnlocksAsync(int attempts, base::CancellationToken token);
  base::FreeTask<bool> ReplayAsync(PendingTrackUnlock unlock, int attempts, double& waited,
                                   base::CancellationToken token);
  base::FreeTask<bool> FlushUnlocksAsync();

  const std::string instanceId_;
  const std::shared_ptr<const BattlePassNeeds> needs_;
  const std::shared_ptr<BattlePassPendingUnlockCache> unlocks_;
  const std::function<void(const BattlePassDiscardedUnlock&)> reportDiscarded_;
  base::SharedSlot<const BattlePassData> reported_;  // the state last reported to the server
  // The latest balance that the game has passed. Null once the server has confirmed it.
  base::SharedSlot<const std::map<std::string, int>> untoldBalance_;
};

}  // namespace server
