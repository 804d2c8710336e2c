#pragma once
#include <functional>
#include <mutex>

#include "server/liveops/IFeatureInstanceClient.h"
#include "server/liveops/IFeatureInstanceService.h"

namespace server {

class FeatureInstanceService : public IFeatureInstanceService,
                               public std::enable_shared_from_this<FeatureInstanceService> {
 public:
  FeatureInstanceService(std::shared_ptr<IFeatureInstanceClient> client, std::function<std::string()> userId);

  base::SharedTask<ListResult> List(base::CancellationToken token = {}) override;
  void InvalidateListCache() override;

 private:
  bool BeginFetch(const std::string& userId, FeatureInstanceListResult& cached);
  void Commit(const std::string& userId, const FeatureInstanceListResult& list);
  void CountFailure();

  const std::shared_ptr<IFeatureInstanceClient> client_;
  const std::function<std::string()> userId_;
  std::mutex mutex_;
  std::string cachedUserId_;  // whom the list belongs to, or is being fetched for
  std::optional<FeatureInstanceListResult> cached_;
  int failures_ = 0;  // since the last success
};

}  // namespace server
