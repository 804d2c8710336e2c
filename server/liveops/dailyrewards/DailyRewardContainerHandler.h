#pragma once
#include <functional>
#include <set>

#include "server/liveops/LiveOpsContainerHandler.h"
#include "server/liveops/dailyrewards/IDailyRewardsClient.h"
#include "server/liveops/dailyrewards/IDailyRewardsService.h"

namespace server {

// Syncs one container, and raises events for what has changed.
class DailyRewardContainerHandler : public LiveOpsContainerHandler<IDailyRewardContainer, DailyRewardDataCache,
                                                                   IDailyRewardContainer::Data, DailyRewardError> {
 public:
  DailyRewardContainerHandler(std::string containerId, std::shared_ptr<IDailyRewardsClient> client,
                              std::function<bool()> isAuthenticated, std::shared_ptr<LiveOpsCaches> caches);

  bool IsInitialized() const override { return isInitialized_; }
  // Whether there is a state to continue with offline. Stays true after Shutdown, so that the end does not make a
  // running sync fail.
  bool HasWarmDataCache() const;

  struct SyncReport {
    Result Result;           // the current state; null if the server has none
    bool UsedCache = false;  // true: the stored state; the server sent no usable answer
  };
  base::FreeTask<SyncReport> SyncReportingCacheAsync(base::CancellationToken token);
  void Shutdown();  // removes all subscribers; later answers of the server are ignored

 private:
  using Goal = std::pair<std::string, int>;  // track id and step

  // `question` is the number of the request that the server has answered, see NextQuestion. It is FromCache if the
  // state comes from the device.
  static constexpr int FromCache = 0;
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
