#pragma once
#include "server/core/INakamaServer.h"
#include "server/liveops/LiveOpsContainers.h"
#include "server/liveops/battlepass/BattlePassContainerHandler.h"

namespace server {

class BattlePassService : public LiveOpsContainers<IBattlePassService, BattlePassContainerHandler>,
                          public IKeptContainersBinder,
                          public IBattlePassServiceHooks {
 public:
  static std::shared_ptr<BattlePassService> Create(BattlePassNeeds needs, std::shared_ptr<IStorageService> storage);

  base::FreeTask<> BindContainerIds(std::vector<Mapping> mappings) override;
  void SetActiveContainerId(const std::string& containerId) override;
  std::string ActiveContainerId() override;
  base::FreeTask<sdk::Result<BattlePassSyncResult, BattlePassError>> SyncAsync(
      std::map<std::string, int> balance = {}, base::CancellationToken token = {}) override;
  void NotifyFinishedBattlePassDetected() override;
  IBattlePassContainer::Data CurrentData();  // the active container's data; may be null

  // Binds the stored containers, starting with the one synced last.
  base::FreeTask<> BindKeptAsync(base::CancellationToken token) override;

 private:
  using Handler = std::shared_ptr<BattlePassContainerHandler>;
  using Discarded = BattlePassContainerHandler::Discarded;
  explicit BattlePassService(std::shared_ptr<const BattlePassNeeds> needs) : needs_(std::move(needs)) {}
  base::FreeTask<> BindAsync(std::vector<Mapping> mappings, bool isListed);
  Handler MakeHandler(const Mapping& mapping);
  std::vector<Mapping> WithKnownInstances(std::vector<Mapping> mappings);
  void LogBlankOnce(std::vector<Mapping> blank, const std::shared_ptr<BattlePassDataCache>& cache);
  // Whether there are unlocks for containers that are no longer listed.
  bool HasUnlocksBeside(const std::vector<Mapping>& listed) const;
  void Prune(const std::vector<Mapping>& listed, const std::vector<Mapping>& bindable);
  Discarded DiscardUnlocksBeside(const std::vector<Mapping>& listed);
  Handler Find(const std::string& containerId) const;  // null if it is not bound
  Handler Active() const;
  void RaisePendingUnlockDiscarded(const BattlePassDiscardedUnlock& unlock) const;
  void AnnounceReady();                        // raises OnActiveContainerReady, once for each handler
  base::FreeTask<> ForgetAllAsync() override;  // also clears the active container
  void LogShutdown() const override;

  const std::shared_ptr<const BattlePassNeeds> needs_;
  // The activated handler. If a bind replaces it, the new handler of the same container is the active one.
  base::SharedSlot<BattlePassContainerHandler> chosen_;
  // The containers without an instance id that were logged last, and the cache that they belonged to.
  std::vector<Mapping> loggedBlank_;
  std::weak_ptr<BattlePassDataCache> loggedFor_;
};

}  // namespace server
