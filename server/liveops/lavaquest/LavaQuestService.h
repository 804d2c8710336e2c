#pragma once
#include "server/liveops/LiveOpsService.h"
#include "server/liveops/lavaquest/LavaQuestContainerHandler.h"

namespace server {

class LavaQuestService : public LiveOpsService<ILavaQuestService, LavaQuestContainerHandler>,
                         public ILavaQuestServiceHooks {
 public:
  static std::shared_ptr<LavaQuestService> Create(LavaQuestNeeds needs, std::shared_ptr<IStorageService> storage);
  base::FreeTask<sdk::Result<LavaQuestSyncAllResult, LavaQuestError>> SyncAllAsync(
      base::CancellationToken token = {}) override;

  base::FreeTask<> BindContainerIds(std::vector<std::string> containerIds, base::CancellationToken token = {}) override;

 private:
  explicit LavaQuestService(LavaQuestNeeds needs) : needs_(std::make_shared<const LavaQuestNeeds>(std::move(needs))) {}
  std::shared_ptr<LavaQuestContainerHandler> MakeHandler(const std::string& containerId) override {
    return std::make_shared<LavaQuestContainerHandler>(containerId, needs_, caches_);
  }
  const std::shared_ptr<const LavaQuestNeeds> needs_;
  std::atomic<int> binds_ = 0;  // number of binds under way
};

}  // namespace server
