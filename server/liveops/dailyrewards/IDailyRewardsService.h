#pragma once
#include <map>
#include <memory>

#include "base/SharedEvent.h"
#include "sdk/core/Result.h"
#include "server/liveops/LiveOpsContainerMap.h"
#include "server/liveops/dailyrewards/DailyRewardData.h"

namespace server {

enum class DailyRewardError { Success = 0, NotReady = 1, Cancelled = 2, RequestFailed = 3, InvalidArgument = 4 };
const base::EnumNames& NamesOf(DailyRewardError);

// The daily rewards of one container: a streak, and tracks whose goals become claimable and are claimed. The server
// decides all of it; here is what it said last, and what has changed since. From any thread, and its events come on
// any.
class IDailyRewardContainer {
 public:
  using Data = std::shared_ptr<const DailyRewardData>;
  virtual ~IDailyRewardContainer() = default;
  virtual const std::string& ContainerId() const = 0;
  // None before the first answer, when the server has nothing for the player, and as soon as the container is no longer
  // bound, which may be at any moment. What is handed out never changes.
  virtual Data CurrentData() const = 0;
  virtual bool IsInitialized() const = 0;  // there was an answer, or the device has kept one

  base::SharedEvent<void(Data)> OnDataUpdated{"OnDataUpdated"};
  base::SharedEvent<void(const DailyRewardStreakData&)> OnStreakStatusChanged{"OnStreakStatusChanged"};
  using OnGoalDelegate = void(const std::string& trackId, const DailyRewardTrackGoal& goal);
  base::SharedEvent<OnGoalDelegate> OnGoalBecameClaimable{"OnGoalBecameClaimable"};
  base::SharedEvent<OnGoalDelegate> OnGoalClaimed{"OnGoalClaimed"};
  base::SharedEvent<void(const std::string& trackId)> OnTrackCompleted{"OnTrackCompleted"};
  base::SharedEvent<void()> OnFirstInitialized{"OnFirstInitialized"};
};

// Found in the service registry while the module runs. After a sign-in it has the player's containers.
class IDailyRewardsService {
 public:
  using ContainerMap = LiveOpsContainerMap<IDailyRewardContainer>;
  virtual ~IDailyRewardsService() = default;
  virtual ContainerMap Containers() = 0;
  virtual bool IsInitialized() = 0;  // one of them has data

  // Exactly these from now on; an empty list leaves none.
  virtual base::SharedTask<> BindContainerIds(std::vector<std::string> containerIds,
                                              base::CancellationToken token = {}) = 0;
  // False when these containers are no longer bound in the end: others are, or the account has changed.
  virtual base::SharedTask<sdk::Result<bool, DailyRewardError>> SyncAllAsync(base::CancellationToken token = {}) = 0;
  virtual base::SharedTask<> ShutdownAsync() = 0;

  base::SharedEvent<void()> OnContainersChanged{"OnContainersChanged"};
  base::SharedEvent<void()> OnInitialized{"OnInitialized"};  // once for each set of containers
  base::SharedEvent<void()> OnAllSynced{"OnAllSynced"};
};

// Of the same service: how its containers were synced.
class IDailyRewardsSyncCacheReport {
 public:
  virtual ~IDailyRewardsSyncCacheReport() = default;
  struct Report {
    sdk::Result<bool, DailyRewardError> Result;  // as of SyncAllAsync
    bool UsedCache = false;                      // for one of them, since the server could not be reached
  };
  virtual base::SharedTask<Report> SyncAllReportingCacheAsync(base::CancellationToken token = {}) = 0;
};

class IDailyRewardsServiceHooks {  // of the same service, for the tools of testers
 public:
  virtual ~IDailyRewardsServiceHooks() = default;
};

}  // namespace server
