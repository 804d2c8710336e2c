#pragma once
#include <map>
#include <memory>

#include "base/SharedEvent.h"
#include "server/liveops/LiveOpsContainerMap.h"
#include "server/liveops/LiveOpsSyncAllResult.h"
#include "server/liveops/lavaquest/LavaQuestData.h"

namespace server {

enum class LavaQuestError { Success = 0, NotReady = 1, Cancelled = 2, RequestFailed = 3, InvalidArgument = 4 };
const base::EnumNames& NamesOf(LavaQuestError);

struct LavaQuestSyncResult {
  std::shared_ptr<const LavaQuestData> Data;
  bool FromCache = false;  // the server could not be reached
  static LavaQuestSyncResult FromServer(std::shared_ptr<const LavaQuestData> data) { return {std::move(data), false}; }
  static LavaQuestSyncResult FromCachedData(std::shared_ptr<const LavaQuestData> data) {
    return {std::move(data), true};
  }
};
enum class LavaQuestSyncAllStatus { AllSucceeded = 0, BindingsDropped = 1, PartialFailure = 2 };
using LavaQuestSyncAllResult = LiveOpsSyncAllResult<LavaQuestSyncAllStatus, LavaQuestError>;
using LavaQuestSyncFailure = LavaQuestSyncAllResult::SyncFailure;

// The quest of one container and the player's run in it. The server decides how the run goes on; what the game knows
// better, since the server has not heard of it yet, stays. From any thread, and its events come on any: what their
// handlers throw reaches whoever syncs.
class ILavaQuestContainer {
 public:
  using Data = std::shared_ptr<const LavaQuestData>;
  virtual ~ILavaQuestContainer() = default;
  virtual const std::string& ContainerId() const = 0;
  virtual Data CurrentData() const = 0;  // none before the first answer; what is handed out never changes
  bool IsInitialized() const { return CurrentData() != nullptr; }
  // For the game that has gone on in the run by itself, or lost it: the next sync tells the server.
  virtual void SetCurrentData(LavaQuestData data) = 0;
  virtual base::SharedTask<sdk::Result<LavaQuestSyncResult, LavaQuestError>> SyncAsync(
      base::CancellationToken token = {}) = 0;

  base::SharedEvent<void(Data)> OnDataUpdated{"OnDataUpdated"};
  base::SharedEvent<void(const LavaQuestRun&)> OnRunStarted{"OnRunStarted"};  // also when a lost one goes on
  base::SharedEvent<void(const LavaQuestRun&)> OnRunWon{"OnRunWon"};
  base::SharedEvent<void(const LavaQuestRun&)> OnRunLost{"OnRunLost"};
  base::SharedEvent<void(const LavaQuestRun&)> OnRunResurrected{"OnRunResurrected"};
  base::SharedEvent<void(const LavaQuestRun&)> OnRewardClaimed{"OnRewardClaimed"};
};

// What the tools of testers know of the service.
class ILavaQuestServiceHooks {
 public:
  virtual ~ILavaQuestServiceHooks() = default;
};

// Found in the service registry while the module runs. After a sign-in it has the player's containers.
class ILavaQuestService {
 public:
  using ContainerMap = LiveOpsContainerMap<ILavaQuestContainer>;
  virtual ~ILavaQuestService() = default;
  virtual ContainerMap Containers() = 0;
  virtual bool IsInitialized() = 0;  // one of them has data

  // Exactly these from now on; an empty list leaves none. There are none until it has ended.
  virtual base::SharedTask<> BindContainerIds(std::vector<std::string> containerIds,
                                              base::CancellationToken token = {}) = 0;
  // Fails when none of them could be synced, with the first reason.
  virtual base::SharedTask<sdk::Result<LavaQuestSyncAllResult, LavaQuestError>> SyncAllAsync(
      base::CancellationToken token = {}) = 0;
  virtual base::SharedTask<> ShutdownAsync() = 0;  // for good: nobody would tell it any more who has signed in

  base::SharedEvent<void()> OnContainersChanged{"OnContainersChanged"};
  base::SharedEvent<void()> OnInitialized{"OnInitialized"};  // once for each set of containers
  base::SharedEvent<void()> OnAllSynced{"OnAllSynced"};      // with the server
};

}  // namespace server
