#pragma once
#include "server/core/INakamaServer.h"
#include "server/liveops/LiveOpsContainers.h"
#include "server/liveops/battlepass/BattlePassContainerHandler.h"

namespace server {

class BattlePassService : public LiveOpsContainers<IBattlePassService, BattlePassContainerHandler> {
 public:
  static std::shared_ptr<BattlePassService> Create(BattlePassNeeds needs, std::shared_ptr<IStorageService> storage);

  base::SharedTask<> BindContainerIds(std::vector<Mapping> mappings) override;
  void SetActiveContainerId(const std::string& containerId) override;
  std::string ActiveContainerId() override;
  base::SharedTask<sdk::Result<BattlePassSyncResult, BattlePassError>> SyncAsync(
      std::map<std::string, int> balance = {}, base::CancellationToken token = {}) override;
  void NotifyFinishedBattlePassDetected() override;

  base::SharedTask<> BindKeptAsync();            // those that the device knows, the last active one first
  std::vector<std::string> BoundContainerIds();  // in the order in which they were bound

 private:
  using Handler = std::shared_ptr<BattlePassContainerHandler>;
  explicit BattlePassService(std::shared_ptr<const BattlePassNeeds> needs) : needs_(std::move(needs)) {}
  base::SharedTask<> BindAsync(std::vector<Mapping> mappings, bool isListed);
  Handler MakeHandler(const Mapping& mapping);
  std::vector<Mapping> WithKnownInstances(const std::vector<Mapping>& mappings) const;
  bool HasUnlocksBeside(const std::vector<Mapping>& listed) const;  // of containers that are gone
  std::vector<PendingTrackUnlock> Prune(const std::vector<Mapping>& listed, const std::vector<Mapping>& bindable);
  Handler Find(const std::string& containerId) const;  // none when it is not bound
  Handler Active() const;
  void TellDiscarded(const PendingTrackUnlock& unlock) const;
  void AnnounceReady(const Handler& handler);

  const std::shared_ptr<const BattlePassNeeds> needs_;
  std::atomic<Handler> chosen_;  // active is whoever is bound to its container now
};

}  // namespace server
