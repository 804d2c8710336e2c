#pragma once
#include <map>
#include <memory>

#include "base/SharedEvent.h"
#include "server/liveops/LiveOpsContainerMap.h"
#include "server/liveops/LiveOpsSyncAllResult.h"
#include "server/liveops/streaktournament/IStreakTournamentClient.h"

namespace server {

enum class StreakTournamentError { Success = 0, NotReady = 1, Cancelled = 2, RequestFailed = 3, InvalidArgument = 4 };
const base::EnumNames& NamesOf(StreakTournamentError);

struct StreakTournamentSyncResult {
  StreakTournamentSyncStatus Status = StreakTournamentSyncStatus::Ok;
  std::shared_ptr<const StreakTournamentData> Data = {};  // null if there is none yet
  bool FromCache = false;                                 // true: the stored state; the server sent no usable answer
  bool IsOnlineRequired() const { return Status == StreakTournamentSyncStatus::OnlineRequired; }

  using DataRef = std::shared_ptr<const StreakTournamentData>;
  static StreakTournamentSyncResult FromServer(StreakTournamentSyncStatus status, DataRef data) {
    return {status, std::move(data), false};
  }
  static StreakTournamentSyncResult FromCachedData(DataRef data) {
    return {StreakTournamentSyncStatus::Ok, std::move(data), true};
  }
  static StreakTournamentSyncResult FromOnlineRequired(DataRef data) {
    return {StreakTournamentSyncStatus::OnlineRequired, std::move(data), false};
  }
};
enum class StreakTournamentSyncAllStatus { Unknown = 0, AllSucceeded = 1, BindingsDropped = 2, PartialFailure = 3 };
using StreakTournamentSyncAllResult = LiveOpsSyncAllResult<StreakTournamentSyncAllStatus, StreakTournamentError>;
using StreakTournamentSyncFailure = StreakTournamentSyncAllResult::SyncFailure;

// The tournament of one container, which begins again in each cycle, and the player's race in it. Until the cycle ends,
// the server's answers never reduce the progress. Then they may reset it. Thread-safe; events are raised on any thread.
class IStreakTournamentContainer {
 public:
  using Data = std::shared_ptr<const StreakTournamentData>;
  virtual ~IStreakTournamentContainer() = default;
  virtual const std::string& ContainerId() const = 0;
  // Null if there is no data yet, and again once the container is unbound. The data never changes after it was
  // returned.
  virtual Data CurrentData() const = 0;
  virtual bool IsInitialized() const = 0;  // true if there is a race or the server has answered
  // Call after a win or a claim in the game. The next sync sends it to the server.
  virtual void SetCurrentData(StreakTournamentData data) = 0;

  base::SharedEvent<void(Data)> OnDataUpdated{"OnDataUpdated"};
  // Raised at the end of a sync, unless the sync has failed or its result is FromCache.
  base::SharedEvent<void(const StreakTournamentSyncResult&)> OnSyncCompleted{"OnSyncCompleted"};
  // Raised when the race finishes, and again each time a finished race is bound, until the next race begins.
  base::SharedEvent<void(Data)> OnRaceFinished{"OnRaceFinished"};
  base::SharedEvent<void(const StreakTournamentMilestone&)> OnPersonalMilestoneClaimable{
      "OnPersonalMilestoneClaimable"};  // raised once for each milestone

  // Changes of the race, by the game or by the server:
  base::SharedEvent<void(Data)> OnProgressChanged{"OnProgressChanged"};
  base::SharedEvent<void(const StreakTournamentMilestone&)> OnPersonalMilestoneClaimed{"OnPersonalMilestoneClaimed"};
  base::SharedEvent<void(int step)> OnStreakMultiplierAdvanced{"OnStreakMultiplierAdvanced"};
  base::SharedEvent<void()> OnStreakBroken{"OnStreakBroken"};
  // Raised when the server has no more unclaimed rewards for the finished race of an earlier cycle.
  base::SharedEvent<void(Data)> OnLeaderboardRewardClaimed{"OnLeaderboardRewardClaimed"};
};

// An empty interface of the same service. StreakTournamentDebugService refers to the service by it.
class IStreakTournamentServiceHooks {
 public:
  virtual ~IStreakTournamentServiceHooks() = default;
};

// Registered in the service registry while the module runs. Has the player's containers after a sign-in.
class IStreakTournamentService {
 public:
  using ContainerMap = LiveOpsContainerMap<IStreakTournamentContainer>;
  virtual ~IStreakTournamentService() = default;
  virtual ContainerMap Containers() = 0;
  virtual bool IsInitialized() = 0;  // whether at least one container is initialized

  // Binds exactly these containers; an empty list unbinds all. Does nothing if they are bound already.
  virtual base::FreeTask<> BindContainerIds(std::vector<std::string> containerIds,
                                            base::CancellationToken token = {}) = 0;
  // Fails if it was cancelled, or if all containers failed: then with the error of the first one. A container that
  // continues with data from the device has not failed.
  virtual base::FreeTask<sdk::Result<StreakTournamentSyncAllResult, StreakTournamentError>> SyncAllAsync(
      base::CancellationToken token = {}) = 0;
  virtual base::FreeTask<> ShutdownAsync() = 0;

  base::SharedEvent<void()> OnContainersChanged{"OnContainersChanged"};
  // Raised once for each set of containers, after a sync with the server.
  base::SharedEvent<void()> OnInitialized{"OnInitialized"};
  base::SharedEvent<void(bool isAnyOnline)> OnAllSynced{"OnAllSynced"};
};

}  // namespace server
