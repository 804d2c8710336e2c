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

// What all containers of a service share. The first two must be there, the others may be none.
struct BattlePassNeeds {
  std::shared_ptr<IBattlePassClient> client;
  std::function<bool()> isOnlineReady;
  std::shared_ptr<sdk::IConnectivityService> connectivity = {};
  std::shared_ptr<sdk::ITrustedTimeService> trustedTime = {};
  std::function<std::string(const std::string& containerId)> featureInstanceOf = {};  // for the analytics
  std::shared_ptr<BattlePassTrackerRegistry> trackers = {};                           // hears of new steps
  std::string premiumTrackId = BattlePassStepReachedPayloadBuilder::ResolvePremiumTrackId(
      sdk::SettingsAsset::Load<BattlePassSettingsAsset>().get());
  // Seconds to wait before a call is repeated, from attempt 1 on; none: as BattlePassUnlockRetryPolicy says.
  std::function<double(int attempt)> delayBeforeAttempt = {};
};

// Syncs one container, keeps its latest state on the device, and sends unlocks that the server has not confirmed. Made
// by the service with the caches loaded; begins with the state that they have.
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
  base::SharedTask<Result> SyncAsync(std::map<std::string, int> balance, base::CancellationToken token) override;
  // The same with the balance that the game gave last, if the server has not confirmed that one.
  base::SharedTask<Result> SyncAsync(base::CancellationToken token);
  bool HasUntoldChanges() const;  // a claim, a balance or an unlock

  void Shutdown();                         // nobody hears of it any more
  std::atomic<bool> WasAnnounced = false;  // by the service, as ready

 private:
  using Answer = std::optional<BattlePassData>;
  using Steps = std::vector<std::pair<std::string, int>>;  // by track
  base::SharedTask<Answer> AskServerAsync(std::map<std::string, int> balance, base::CancellationToken token);
  // A sync has told the server of the claims; an unlock has not.
  Result ApplySyncedData(Answer data, int question, bool isSync);
  Data Apply(BattlePassData data, int question, bool isSync);
  Steps NewSteps(const BattlePassData& data);
  void ReportSteps(const BattlePassData& data, const Steps& steps) const;

  base::SharedTask<> RecoverPendingUnlocksAsync(base::CancellationToken token);
  Discarded QuarantineForeignInstanceUnlocks();
  Discarded DiscardRefused(const PendingTrackUnlock& unlock);
  base::SharedTask<> WriteAndReportAsync(Discarded discarded);
  base::SharedTask<> ReplayPendingUnlocksAsync(base::CancellationToken token);
  base::SharedTask<bool> ReplayAsync(PendingTrackUnlock unlock, double& waited, base::CancellationToken token);
  base::SharedTask<bool> FlushUnlocksAsync();

  const std::string instanceId_;
  const std::shared_ptr<const BattlePassNeeds> needs_;
  const std::shared_ptr<BattlePassPendingUnlockCache> unlocks_;
  const std::function<void(const BattlePassDiscardedUnlock&)> reportDiscarded_;
  base::SharedSlot<const BattlePassData> reported_;                   // what the server was told last
  base::SharedSlot<const std::map<std::string, int>> untoldBalance_;  // none when it has confirmed the latest one
};

}  // namespace server
