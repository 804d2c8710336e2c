#pragma once
#include <mutex>
#include <set>

#include "server/core/INakamaServer.h"
#include "server/liveops/PostAuthInitialization.h"
#include "server/liveops/battlepass/BattlePassContainerHandler.h"

namespace server {

class BattlePassService : public IBattlePassService,
                          public IEmptyOnlineSnapshotApplier,
                          public std::enable_shared_from_this<BattlePassService> {
 public:
  static std::shared_ptr<BattlePassService> Create(BattlePassNeeds needs, std::shared_ptr<IStorageService> storage);

  ContainerMap Containers() override;
  base::SharedTask<> BindContainerIds(std::vector<Mapping> mappings) override;
  void SetActiveContainerId(const std::string& containerId) override;
  std::string ActiveContainerId() override;
  base::SharedTask<sdk::Result<BattlePassSyncResult, BattlePassError>> SyncAsync(
      std::map<std::string, int> balance = {}, base::CancellationToken token = {}) override;
  void NotifyFinishedBattlePassDetected() override;
  base::SharedTask<> ApplyEmptyOnlineSnapshotAsync(base::CancellationToken token) override;
  base::SharedTask<> ShutdownAsync() override;

  base::SharedTask<> BindKeptAsync();            // those that the device knows, the last active one first
  std::vector<std::string> BoundContainerIds();  // in the order in which they were bound
  void OnStorageCleared(StorageClearReason reason) { caches_->OnStorageCleared(reason); }

 private:
  using Handler = std::shared_ptr<BattlePassContainerHandler>;
  explicit BattlePassService(std::shared_ptr<const BattlePassNeeds> needs) : needs_(std::move(needs)) {}
  base::SharedTask<> BindAsync(std::vector<Mapping> mappings);
  std::vector<Mapping> WithKnownInstances(const std::vector<Mapping>& mappings) const;
  bool HasUnlocksBeside(const std::vector<Mapping>& listed) const;  // of containers that are gone
  std::vector<PendingTrackUnlock> Prune(const std::vector<Mapping>& listed, const std::vector<Mapping>& bindable);
  void StopHandlers();
  void Replace(std::vector<Mapping> mappings);
  Handler Active() const;
  void AnnounceReady(const Handler& handler);

  const std::shared_ptr<const BattlePassNeeds> needs_;
  std::shared_ptr<LiveOpsCaches> caches_;
  mutable std::mutex mutex_;
  std::vector<Mapping> bound_;
  std::map<std::string, Handler> handlers_;
  std::set<std::string> announced_;  // as ready
  std::string activeContainerId_;
  bool hasInitialized_ = false, isShutDown_ = false;
};

}  // namespace server
