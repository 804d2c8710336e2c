#pragma once
#include <atomic>
#include <functional>
#include <set>

#include "server/liveops/LiveOpsCaches.h"
#include "server/liveops/dailyrewards/IDailyRewardsClient.h"
#include "server/liveops/dailyrewards/IDailyRewardsService.h"

namespace server {

// Syncs one container, keeps its latest state on the device, and tells the game what has changed. Made by the service
// with the caches loaded; begins with the state that they have.
class DailyRewardContainerHandler : public IDailyRewardContainer,
                                    public std::enable_shared_from_this<DailyRewardContainerHandler> {
 public:
  using Cache = DailyRewardDataCache;
  DailyRewardContainerHandler(std::string containerId, std::shared_ptr<IDailyRewardsClient> client,
                              std::function<bool()> isAuthenticated, std::shared_ptr<LiveOpsCaches> caches);

  const std::string& ContainerId() const override { return containerId_; }
  Data CurrentData() const override { return current_.load(); }

  struct Outcome {
    sdk::Result<sdk::Done, DailyRewardError> Result;
    bool UsedCache = false;  // the server could not be reached
  };
  base::SharedTask<Outcome> SyncAsync(base::CancellationToken token);  // one at a time
  void Shutdown();                                                     // nobody hears of it any more

 private:
  using Goal = std::pair<std::string, int>;  // track, step
  Outcome UseCache(const DailyRewardData& cached, const std::string& why);
  void Apply(DailyRewardData data);
  void CompareTrack(const DailyRewardTrack& track, const DailyRewardTrack* previous, std::set<Goal>& claimed);
  void RecoverPendingClaims(const DailyRewardData& data, const std::set<Goal>& claimed);

  const std::string containerId_;
  const std::shared_ptr<IDailyRewardsClient> client_;
  const std::function<bool()> isAuthenticated_;
  const std::shared_ptr<LiveOpsCaches> caches_;
  const std::shared_ptr<DailyRewardDataCache> cache_;  // its lock guards all that changes here
  const std::shared_ptr<PendingDailyRewardClaimsCache> pending_;
  std::atomic<Data> current_;
  std::atomic<bool> hasAnnounced_ = false;
  bool isShutDown_ = false;
};

}  // namespace server
