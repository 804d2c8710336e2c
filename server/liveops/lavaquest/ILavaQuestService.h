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
  bool FromCache = false;  // true: the stored state; the server sent no usable answer
  static LavaQuestSyncResult FromServer(std::shared_ptr<const LavaQuestData> data) { return {std::move(data), false}; }
  static LavaQuestSyncResult FromCachedData(std::shared_ptr<const LavaQuestData> data) {
    return {std::move(data), true};
  }
};
enum class LavaQuestSyncAllStatus { AllSucceeded = 0, BindingsDropped = 1, PartialFailure = 2 };
using LavaQuestSyncAllResult = LiveOpsSyncAllResult<LavaQuestSyncAllStatus, LavaQuestError>;
using LavaQuestSyncFailure = LavaQuestSyncAllResult::SyncFailure;

// The quest of one container and the player's run in it. A sync sends the run to the server and takes over the run in
// the answer. If the game has changed the run during the sync, the change is kept, and the next sync sends it.
// Thread-safe. Only a sync raises the events, on any thread, and its caller gets the exceptions of subscribers.
class ILavaQuestContainer {
 public:
  using Data = std::shared_ptr<const LavaQuestData>;
  virtual ~ILavaQuestContainer() = default;
  virtual const std::string& ContainerId() const = 0;
  // Null until there is data from the server or the device, and after the container was unbound. The data never changes
  // after it was returned.
  virtual Data CurrentData() const = 0;
  bool IsInitialized() const { return CurrentData() != nullptr; }
  // Call after the game has changed the run. The next sync sends the run to the server.
  virtual void SetCurrentData(LavaQuestData data) = 0;
  virtual base::FreeTask<sdk::Result<LavaQuestSyncResult, LavaQuestError>> SyncAsync(
      base::CancellationToken token = {}) = 0;

  base::SharedEvent<void(Data)> OnDataUpdated{"OnDataUpdated"};
  // Raised for a new run, and for a revived run if this device knew that it was lost.
  base::SharedEvent<void(const LavaQuestRun&)> OnRunStarted{"OnRunStarted"};
  base::SharedEvent<void(const LavaQuestRun&)> OnRunWon{"OnRunWon"};
  base::SharedEvent<void(const LavaQuestRun&)> OnRunLost{"OnRunLost"};
  // Raised for a revived run if this device did not know that it was lost.
  base::SharedEvent<void(const LavaQuestRun&)> OnRunResurrected{"OnRunResurrected"};
  base::SharedEvent<void(const LavaQuestRun&)> OnRewardClaimed{"OnRewardClaimed"};
};

// An empty interface of the same service. LavaQuestDebugService refers to the service by it.
class ILavaQuestServiceHooks {
 public:
  virtual ~ILavaQuestServiceHooks() = default;
};

// Registered in the service registry while the module runs. Has the player's containers after a sign-in.
class ILavaQuestService {
 public:
  using ContainerMap = LiveOpsContainerMap<ILavaQuestContainer>;
  virtual ~ILavaQuestService() = default;
  virtual ContainerMap Containers() = 0;
  virtual bool IsInitialized() = 0;  // whether at least one container has data

  // Binds exactly these containers; an empty list unbinds all. No containers are visible until the call has ended.
  virtual base::FreeTask<> BindContainerIds(std::vector<std::string> containerIds,
                                            base::CancellationToken token = {}) = 0;
  // Fails if it was cancelled, or if all containers failed: then with the error of the first one. A container that has
  // stored data does not fail without a connection.
  virtual base::FreeTask<sdk::Result<LavaQuestSyncAllResult, LavaQuestError>> SyncAllAsync(
      base::CancellationToken token = {}) = 0;
  virtual base::FreeTask<> ShutdownAsync() = 0;  // final: later binds do nothing

  base::SharedEvent<void()> OnContainersChanged{"OnContainersChanged"};
  // A sync has ended with data for at least one container, from the server or the device. Raised once after each bind.
  base::SharedEvent<void()> OnInitialized{"OnInitialized"};
  base::SharedEvent<void()> OnAllSynced{"OnAllSynced"};  // raised if the server has answered for every container
};

}  // namespace server
