#pragma once
#include <map>
#include <memory>

#include "base/SharedEvent.h"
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
};
enum class StreakTournamentSyncAllStatus { Unknown = 0, AllSucceeded = 1, BindingsDropped = 2, PartialFailure = 3 };
using StreakTournamentSyncAllResult = LiveOpsSyncAllResult<StreakTournamentSyncAllStatus, StreakTournamentError>;

// The tournament of one container and the player's race in it. Within a cycle the server's answers never take progress
// away. From any thread, and its events come on any.
class IStreakTournamentContainer {
 public:
  using Data = std::shared_ptr<const StreakTournamentData>;
  virtual ~IStreakTournamentContainer() = default;
  virtual const std::string& ContainerId() const = 0;
  virtual Data CurrentData() const = 0;  // none before the first answer; what is handed out never changes
  bool IsInitialized() const { return CurrentData() != nullptr; }

  base::SharedEvent<void(Data)> OnDataUpdated{"OnDataUpdated"};
  base::SharedEvent<void(const StreakTournamentSyncResult&)> OnSyncCompleted{"OnSyncCompleted"};  // not from the cache
  // A finished race comes again each time that it is bound, until the next one begins.
  base::SharedEvent<void(Data)> OnRaceFinished{"OnRaceFinished"};
  base::SharedEvent<void(const StreakTournamentMilestone&)> OnPersonalMilestoneClaimable{
      "OnPersonalMilestoneClaimable"};  // once for each
};

// Found in the service registry while the module runs. After a sign-in it has the player's containers.
class IStreakTournamentService {
 public:
  using ContainerMap = std::map<std::string, std::shared_ptr<IStreakTournamentContainer>>;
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
