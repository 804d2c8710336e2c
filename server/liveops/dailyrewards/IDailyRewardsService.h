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

// The daily rewards of one container: a streak, and tracks with goals that become claimable and are claimed. The server
// decides all of this. The container has the server's latest state, and raises events for changes. Thread-safe; events
// are raised on any thread.
class IDailyRewardContainer {
 public:
  using Data = std::shared_ptr<const DailyRewardData>;
  virtual ~IDailyRewardContainer() = default;
  virtual const std::string& ContainerId() const = 0;
  // Null until there is a state from the device or the server, if the server has nothing for the player, and after the
  // container was unbound, which can happen at any moment. The data never changes after it was returned.
  virtual Data CurrentData() const = 0;
  virtual bool IsInitialized() const = 0;  // true after an answer of the server, or if the device has a stored state

  base::SharedEvent<void(Data)> OnDataUpdated{"OnDataUpdated"};
  base::SharedEvent<void(const DailyRewardStreakData&)> OnStreakStatusChanged{"OnStreakStatusChanged"};
  using OnGoalDelegate = void(const std::string& trackId, const DailyRewardTrackGoal& goal);
  base::SharedEvent<OnGoalDelegate> OnGoalBecameClaimable{"OnGoalBecameClaimable"};
  base::SharedEvent<OnGoalDelegate> OnGoalClaimed{"OnGoalClaimed"};
  base::SharedEvent<void(const std::string& trackId)> OnTrackCompleted{"OnTrackCompleted"};
  base::SharedEvent<void()> OnFirstInitialized{"OnFirstInitialized"};
};

// Registered in the service registry while the module runs. Has the player's containers after a sign-in.
class IDailyRewardsService {
 public:
  using ContainerMap = LiveOpsContainerMap<IDailyRewardContainer>;
  virtual ~IDailyRewardsService() = default;
  virtual ContainerMap Containers() = 0;
  virtual bool IsInitialized() = 0;  // whether at least one container is initialized

  // Binds exactly these containers; an empty list unbinds all.
  virtual base::FreeTask<> BindContainerIds(std::vector<std::string> containerIds,
                                            base::CancellationToken token = {}) = 0;
  // Returns false if the containers were unbound during the sync, because others were bound or the account has changed.
  virtual base::FreeTask<sdk::Result<bool, DailyRewardError>> SyncAllAsync(base::CancellationToken token = {}) = 0;
  virtual base::FreeTask<> ShutdownAsync() = 0;

  base::SharedEvent<void()> OnContainersChanged{"OnContainersChanged"};
  // SyncAllAsync has succeeded, and at least one container is initialized. Raised once after each bind.
  base::SharedEvent<void()> OnInitialized{"OnInitialized"};
  base::SharedEvent<void()> OnAllSynced{"OnAllSynced"};
};

// Implemented by the same service: tells whether the sync had to use stored states.
class IDailyRewardsSyncCacheReport {
 public:
  virtual ~IDailyRewardsSyncCacheReport() = default;
  struct Report {
    sdk::Result<bool, DailyRewardError> Result;  // as returned by SyncAllAsync
    bool UsedCache = false;                      // true if at least one container used its stored state
  };
  virtual base::FreeTask<Report> SyncAllReportingCacheAsync(base::CancellationToken token = {}) = 0;
};

// An empty interface of the same service. DailyRewardsDebugService refers to the service by it.
class IDailyRewardsServiceHooks {
 public:
  virtual ~IDailyRewardsServiceHooks() = default;
};

}  // namespace server
