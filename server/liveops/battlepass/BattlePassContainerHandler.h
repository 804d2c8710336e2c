#pragma once
#include <atomic>
#include <functional>
#include <optional>

#include "sdk/core/ConnectivityService.h"
#include "sdk/core/ITrustedTimeService.h"
#include "server/liveops/LiveOpsCaches.h"
#include "server/liveops/battlepass/IBattlePassClient.h"
#include "server/liveops/battlepass/IBattlePassService.h"

namespace server {

// What all containers of a service share.
struct BattlePassNeeds {
  std::shared_ptr<IBattlePassClient> client;
  std::function<bool()> isOnlineReady;
  std::shared_ptr<sdk::IConnectivityService> connectivity;
  std::shared_ptr<sdk::ITrustedTimeService> trustedTime;                         // may be none
  std::function<std::string(const std::string& containerId)> featureInstanceOf;  // for the analytics
  std::string premiumTrackId;
};

// Syncs one container, keeps its latest state on the device, and sends unlocks that the server has not confirmed. Made
// by the service with the caches loaded; begins with the state that they have.
class BattlePassContainerHandler : public IBattlePassContainer,
                                   public std::enable_shared_from_this<BattlePassContainerHandler> {
 public:
  using Cache = BattlePassDataCache;
  using Result = sdk::Result<BattlePassSyncResult, BattlePassError>;
  BattlePassContainerHandler(IBattlePassService::Mapping mapping, std::shared_ptr<const BattlePassNeeds> needs,
                             std::shared_ptr<LiveOpsCaches> caches,
                             std::function<void(const PendingTrackUnlock&)> reportDiscarded);

  const std::string& ContainerId() const override { return mapping_.ContainerId; }
  const std::string& BackendInstanceId() const override { return mapping_.InstanceId; }
  Data CurrentData() const override { return current_.load(); }
  void SetCurrentData(BattlePassData data) override { Apply(std::move(data), false); }

  base::SharedTask<Result> SyncAsync(std::map<std::string, int> balance,
                                     base::CancellationToken token);  // one at a time
  void Shutdown();                                                    // nobody hears of it any more
  std::atomic<bool> WasAnnounced = false;                             // by the service, as ready
  std::atomic<bool> WasListed = false;  // by the server; until then its season may be over, and no unlock is touched

 private:
  base::SharedTask<BattlePassData> AskServerAsync(std::map<std::string, int> balance, base::CancellationToken token);
  Result UseCache(Data cached, const std::string& why);
  Data Apply(BattlePassData data, bool isSync);
  void Keep(const BattlePassData& data, bool isSync);
  void ReportSteps(const BattlePassData& data, const std::map<std::string, int>& reported);

  base::SharedTask<> RecoverPendingUnlocksAsync(base::CancellationToken token);
  std::vector<PendingTrackUnlock> DiscardOldUnlocks();
  std::vector<PendingTrackUnlock> PendingUnlocks() const;
  base::SharedTask<bool> ReplayAsync(PendingTrackUnlock unlock, double& waited, base::CancellationToken token);

  const IBattlePassService::Mapping mapping_;
  const std::shared_ptr<const BattlePassNeeds> needs_;
  const std::shared_ptr<LiveOpsCaches> caches_;
  const std::shared_ptr<BattlePassDataCache> cache_;  // its lock guards all that changes here
  const std::shared_ptr<BattlePassPendingUnlockCache> unlocks_;
  const std::function<void(const PendingTrackUnlock&)> reportDiscarded_;
  std::atomic<Data> current_;
  bool isShutDown_ = false;
};

}  // namespace server
