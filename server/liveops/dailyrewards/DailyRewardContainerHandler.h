#pragma once
#include <functional>
#include <set>

#include "server/liveops/LiveOpsContainerHandler.h"
#include "server/liveops/dailyrewards/IDailyRewardsClient.h"
#include "server/liveops/dailyrewards/IDailyRewardsService.h"

namespace server {

// Syncs one container, and tells the game what has changed.
class DailyRewardContainerHandler : public LiveOpsContainerHandler<IDailyRewardContainer, DailyRewardDataCache,
                                                                   IDailyRewardContainer::Data, DailyRewardError> {
 public:
  DailyRewardContainerHandler(std::string containerId, std::shared_ptr<IDailyRewardsClient> client,
                              std::function<bool()> isAuthenticated, std::shared_ptr<LiveOpsCaches> caches);

  bool IsInitialized() const override { return isInitialized_; }
  // There is something to go on with offline. Also after Shutdown, so that a sync under way does not fail for its end.
  bool HasWarmDataCache() const;

  struct SyncReport {
    Result Result;           // the state that counts now; none when the server has none
    bool UsedCache = false;  // the server could not be reached
  };
  base::SharedTask<SyncReport> SyncReportingCacheAsync(base::CancellationToken token);
  void Shutdown();  // nobody hears of it any more

 private:
  using Goal = std::pair<std::string, int>;  // track, step

  static constexpr int FromCache = 0;  // in place of the number of a question
  std::optional<sdk::Error<DailyRewardError>> TryGetOnlineNotReadyError() const;
  Result ApplySyncedData(Data data, int question);
  bool ProcessDataUpdate(Data data, int question);
  void UpdateTrack(const DailyRewardTrack& track, const DailyRewardTrack* previous, std::set<Goal>& claimed);
  std::vector<Goal> TakeSettledClaims(const DailyRewardData& data);
  void RecoverPendingClaims(const DailyRewardData& data, const std::vector<Goal>& settled, std::set<Goal> claimed);

  const std::shared_ptr<IDailyRewardsClient> client_;
  const std::function<bool()> isAuthenticated_;
  const std::shared_ptr<PendingDailyRewardClaimsCache> pending_;
  std::atomic<bool> isInitialized_, hasAnnounced_ = false;
};

}  // namespace server
