#pragma once
#include <mutex>

#include "server/core/clients/GrpcUserClient.h"
#include "server/liveops/IFeatureInstanceClient.h"
#include "server/liveops/IFeatureInstanceService.h"

namespace server {

class FeatureInstanceService : public IFeatureInstanceService,
                               public std::enable_shared_from_this<FeatureInstanceService> {
 public:
  FeatureInstanceService(std::shared_ptr<IFeatureInstanceClient> client, std::shared_ptr<IUserClient> userClient);

  bool IsReady() const { return client_->IsReady(); }
  base::FreeTask<ListResult> List(base::CancellationToken token = {}) override;
  void InvalidateListCache() override;

 private:
  base::FreeTask<ListResult> FetchAsync(int generation, base::CancellationToken token);
  void Forget();  // call with the lock held
  void Commit(int generation, const FeatureInstanceListResult& list);
  void CountFailure(int generation);

  const std::shared_ptr<IFeatureInstanceClient> client_;
  const std::shared_ptr<IUserClient> userClient_;
  std::mutex mutex_;
  std::string cachedUserId_;  // the player that the cached list, the fetch and the failures belong to
  std::optional<FeatureInstanceListResult> cached_;
  base::SharedTask<ListResult> fetch_;  // the latest fetch
  base::CancellationToken fetchToken_;
  int generation_ = 0;  // incremented by Forget; results of a fetch from an earlier generation are not cached
  int failures_ = 0;    // since the last success
};

}  // namespace server
