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

  base::SharedTask<> BindContainerIds(std::vector<Mapping> mappings) override;
  void SetActiveContainerId(const std::string& containerId) override;
  std::string ActiveContainerId() override;
  base::SharedTask<sdk::Result<BattlePassSyncResult, BattlePassError>> SyncAsync(
      std::map<std::string, int> balance = {}, base::CancellationToken token = {}) override;
  void NotifyFinishedBattlePassDetected() override;
  IBattlePassContainer::Data CurrentData();  // of the active one; may be none

  base::SharedTask<> BindKeptAsync(base::CancellationToken token) override;  // the last active one first

 private:
  using Handler = std::shared_ptr<BattlePassContainerHandler>;
  using Discarded = BattlePassContainerHandler::Discarded;
  explicit BattlePassService(std::shared_ptr<const BattlePassNeeds> needs) : needs_(std::move(needs)) {}
  base::SharedTask<> BindAsync(std::vector<Mapping> mappings, bool isListed);
  Handler MakeHandler(const Mapping& mapping);
  std::vector<Mapping> WithKnownInstances(std::vector<Mapping> mappings);
  void LogBlankOnce(std::vector<Mapping> blank, const std::shared_ptr<BattlePassDataCache>& cache);
  bool HasUnlocksBeside(const std::vector<Mapping>& listed) const;  // of containers that are gone
  void Prune(const std::vector<Mapping>& listed, const std::vector<Mapping>& bindable);
  Discarded DiscardUnlocksBeside(const std::vector<Mapping>& listed);
  Handler Find(const std::string& containerId) const;  // none when it is not bound
  Handler Active() const;
  void RaisePendingUnlockDiscarded(const BattlePassDiscardedUnlock& unlock) const;
  void AnnounceReady();                          // the active one, once
  base::SharedTask<> ForgetAllAsync() override;  // none is active then
  void LogShutdown() const override;

  const std::shared_ptr<const BattlePassNeeds> needs_;
  base::SharedSlot<BattlePassContainerHandler> chosen_;  // active is whoever is bound to its container now
  // What was logged last of containers without an instance, and of which cache that was said.
  std::vector<Mapping> loggedBlank_;
  std::weak_ptr<BattlePassDataCache> loggedFor_;
};

}  // namespace server
