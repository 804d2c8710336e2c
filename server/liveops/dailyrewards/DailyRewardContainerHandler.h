#pragma once
#include <functional>
#include <set>

#include "server/liveops/LiveOpsContainerHandler.h"
#include "server/liveops/dailyrewards/IDailyRewardsClient.h"
#include "server/liveops/dailyrewards/IDailyRewardsService.h"

namespace server {

struct DailyRewardSyncResult {
  bool FromCache = false;  // the server could not be reached
};

// Syncs one container, and tells the game what has changed.
class DailyRewardContainerHandler : public LiveOpsContainerHandler<IDailyRewardContainer, DailyRewardDataCache,
                                                                   DailyRewardSyncResult, DailyRewardError> {
 public:
  DailyRewardContainerHandler(std::string containerId, std::shared_ptr<IDailyRewardsClient> client,
                              std::function<bool()> isAuthenticated, std::shared_ptr<LiveOpsCaches> caches);

  base::SharedTask<Result> SyncAsync(base::CancellationToken token);  // one at a time
  void Shutdown();                                                    // nobody hears of it any more

 private:
  using Goal = std::pair<std::string, int>;  // track, step
  Result UseCache(const DailyRewardData& cached, const std::string& why);
  void Apply(DailyRewardData data);
  void CompareTrack(const DailyRewardTrack& track, const DailyRewardTrack* previous, std::set<Goal>& claimed);
  void RecoverPendingClaims(const DailyRewardData& data, const std::set<Goal>& claimed);

  const std::shared_ptr<IDailyRewardsClient> client_;
  const std::function<bool()> isAuthenticated_;
  const std::shared_ptr<PendingDailyRewardClaimsCache> pending_;
  std::atomic<bool> hasAnnounced_ = false;
};

}  // namespace server
