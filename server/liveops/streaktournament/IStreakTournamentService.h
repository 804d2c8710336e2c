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
  std::shared_ptr<const StreakTournamentData> Data = {};  // may be none when the device is offline
  bool FromCache = false;                                 // the server could not be reached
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

// The tournament of one container and the player's race in it. Within a cycle the server's answers never take progress
// away. From any thread, and its events come on any.
class IStreakTournamentContainer {
 public:
  using Data = std::shared_ptr<const StreakTournamentData>;
  virtual ~IStreakTournamentContainer() = default;
  virtual const std::string& ContainerId() const = 0;
  virtual Data CurrentData() const = 0;    // none before the first answer; what is handed out never changes
  virtual bool IsInitialized() const = 0;  // there is a race, or the server has answered
  // For the game that has gone on in the race by itself, with wins and claims: the next sync tells the server.
  virtual void SetCurrentData(StreakTournamentData data) = 0;

  base::SharedEvent<void(Data)> OnDataUpdated{"OnDataUpdated"};
  base::SharedEvent<void(const StreakTournamentSyncResult&)> OnSyncCompleted{"OnSyncCompleted"};  // not from the cache
  // A finished race comes again each time that it is bound, until the next one begins.
  base::SharedEvent<void(Data)> OnRaceFinished{"OnRaceFinished"};
  base::SharedEvent<void(const StreakTournamentMilestone&)> OnPersonalMilestoneClaimable{
      "OnPersonalMilestoneClaimable"};  // once for each

  // What has changed in the race, whoever has changed it.
  base::SharedEvent<void(Data)> OnProgressChanged{"OnProgressChanged"};
  base::SharedEvent<void(const StreakTournamentMilestone&)> OnPersonalMilestoneClaimed{"OnPersonalMilestoneClaimed"};
  base::SharedEvent<void(int step)> OnStreakMultiplierAdvanced{"OnStreakMultiplierAdvanced"};
  base::SharedEvent<void()> OnStreakBroken{"OnStreakBroken"};
  base::SharedEvent<void(Data)> OnLeaderboardRewardClaimed{"OnLeaderboardRewardClaimed"};  // of an earlier race
};

// What the tools of testers know of the service.
class IStreakTournamentServiceHooks {
 public:
  virtual ~IStreakTournamentServiceHooks() = default;
};

// Found in the service registry while the module runs. After a sign-in it has the player's containers.
class IStreakTournamentService {
 public:
  using ContainerMap = LiveOpsContainerMap<IStreakTournamentContainer>;
  virtual ~IStreakTournamentService() = default;
  virtual ContainerMap Containers() = 0;
  virtual bool IsInitialized() = 0;  // one of them has data

  // Exactly these from now on; an empty list leaves none. Nothing happens when they are bound already.
  virtual base::SharedTask<> BindContainerIds(std::vector<std::string> containerIds,
                                              base::CancellationToken token = {}) = 0;
  // Fails when none of them could be synced, with the first reason.
  virtual base::SharedTask<sdk::Result<StreakTournamentSyncAllResult, StreakTournamentError>> SyncAllAsync(
      base::CancellationToken token = {}) = 0;
  virtual base::SharedTask<> ShutdownAsync() = 0;

  base::SharedEvent<void()> OnContainersChanged{"OnContainersChanged"};
  base::SharedEvent<void()> OnInitialized{"OnInitialized"};  // once for each set of containers, with the server
  base::SharedEvent<void(bool isAnyOnline)> OnAllSynced{"OnAllSynced"};
};

}  // namespace server
