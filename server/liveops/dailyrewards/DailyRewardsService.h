#pragma once
#include <mutex>

#include "server/core/INakamaServer.h"
#include "server/liveops/PostAuthInitialization.h"
#include "server/liveops/dailyrewards/DailyRewardContainerHandler.h"

namespace server {

class DailyRewardsService : public IDailyRewardsService,
                            public IEmptyOnlineSnapshotApplier,
                            public std::enable_shared_from_this<DailyRewardsService> {
 public:
  static std::shared_ptr<DailyRewardsService> Create(std::shared_ptr<IDailyRewardsClient> client,
                                                     std::shared_ptr<INakamaServer> server,
                                                     std::shared_ptr<IStorageService> storage);

  ContainerMap Containers() override;
  bool IsInitialized() override;
  base::SharedTask<> BindContainerIds(std::vector<std::string> containerIds) override;
  base::SharedTask<sdk::Result<bool, DailyRewardError>> SyncAllAsync(base::CancellationToken token = {}) override;
  base::SharedTask<> ApplyEmptyOnlineSnapshotAsync(base::CancellationToken token) override;
  base::SharedTask<> ShutdownAsync() override;

  struct SyncAllReport {
    sdk::Result<bool, DailyRewardError> Result;
    bool UsedCache = false;  // for one of them, since the server could not be reached
  };
  base::SharedTask<SyncAllReport> SyncAllReportingCacheAsync(base::CancellationToken token = {});
  void OnStorageCleared(StorageClearReason reason) { caches_->OnStorageCleared(reason); }

 private:
  using Handlers = std::vector<std::shared_ptr<DailyRewardContainerHandler>>;
  DailyRewardsService(std::shared_ptr<IDailyRewardsClient> client, std::shared_ptr<INakamaServer> server);
  base::SharedTask<> BindAsync(std::vector<std::string> containerIds);
  bool Prune(const std::vector<std::string>& containerIds);  // whether claims were dropped
  Handlers Bound() const;
  void Replace(Handlers handlers);

  const std::shared_ptr<IDailyRewardsClient> client_;
  const std::shared_ptr<INakamaServer> server_;
  std::shared_ptr<LiveOpsCaches> caches_;
  mutable std::mutex mutex_;
  Handlers handlers_;  // in the order in which they were bound
  bool hasInitialized_ = false, isShutDown_ = false;
};

}  // namespace server
