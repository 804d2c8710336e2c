#pragma once
#include <map>
#include <memory>

#include "base/SharedEvent.h"
#include "sdk/core/Result.h"
#include "server/liveops/LiveOpsContainerMap.h"
#include "server/liveops/battlepass/BattlePassData.h"
#include "server/liveops/battlepass/BattlePassPendingUnlockCache.h"

namespace server {

enum class BattlePassError { Success = 0, NotReady = 1, Cancelled = 2, RequestFailed = 3, InvalidArgument = 4 };
const base::EnumNames& NamesOf(BattlePassError);

struct BattlePassSyncResult {
  std::shared_ptr<const BattlePassData> Data;
  bool FromCache = false;  // true: the stored state; the server sent no usable answer
  static BattlePassSyncResult FromServer(std::shared_ptr<const BattlePassData> data) {
    return {std::move(data), false};
  }
  static BattlePassSyncResult FromCachedData(std::shared_ptr<const BattlePassData> data) {
    return {std::move(data), true};
  }
};

// The season of one container, as the server has it. A reward that was claimed here stays claimed, even if the server
// does not know it. Thread-safe; events are raised on any thread.
class IBattlePassContainer {
 public:
  using Data = std::shared_ptr<const BattlePassData>;
  virtual ~IBattlePassContainer() = default;
  virtual const std::string& ContainerId() const = 0;
  virtual const std::string& BackendInstanceId() const = 0;
  virtual bool HasSyncedOnce() const = 0;  // also true if the sync was in an earlier run of the program
  // Null if there is no data yet, neither from the server nor on the device. The data never changes after it was
  // returned.
  virtual Data CurrentData() const = 0;
  bool IsInitialized() const { return HasSyncedOnce() && CurrentData(); }
  // Call after the game has claimed a reward. The next sync sends it to the server.
  virtual void SetCurrentData(BattlePassData data) = 0;
  // Sends `balance`, and gets the server's state. `balance` has the player's amounts of the items that milestones
  // require, such as "tokens". Do not overlap calls. For the active container call the service instead, which also
  // raises its events.
  virtual base::FreeTask<sdk::Result<BattlePassSyncResult, BattlePassError>> SyncAsync(
      std::map<std::string, int> balance = {}, base::CancellationToken token = {}) = 0;

  base::SharedEvent<void(Data)> OnDataUpdated{"OnDataUpdated"};
};

// An empty interface, which the battle pass service implements, too. BattlePassDebugService refers to the service by
// this interface.
class IBattlePassServiceHooks {
 public:
  virtual ~IBattlePassServiceHooks() = default;
};

// The player's battle passes, of which at most one is active. Registered in the service registry while the module runs.
// After each sign-in, the module binds them, activates one and syncs it. Thread-safe; events are raised on any thread.
class IBattlePassService {
 public:
  using ContainerMap = LiveOpsContainerMap<IBattlePassContainer>;
  struct Mapping {
    std::string ContainerId;
    // Blank: the instance that the container had last. If there was none, the container is not bound.
    std::string InstanceId = ContainerId;
    bool operator==(const Mapping&) const = default;
  };
  virtual ~IBattlePassService() = default;

  virtual ContainerMap Containers() = 0;
  virtual base::FreeTask<> BindContainerIds(std::vector<Mapping> mappings) = 0;  // replaces all bound containers
  virtual void SetActiveContainerId(const std::string& containerId) = 0;         // throws if the container is not bound
  virtual std::string ActiveContainerId() = 0;                                   // empty if none is active
  // Calls SyncAsync of the active container, and raises the events below. Throws if no container is active.
  virtual base::FreeTask<sdk::Result<BattlePassSyncResult, BattlePassError>> SyncAsync(
      std::map<std::string, int> balance = {}, base::CancellationToken token = {}) = 0;
  virtual void NotifyFinishedBattlePassDetected() = 0;
  virtual base::FreeTask<> ShutdownAsync() = 0;

  // A sync has ended with data for the active container, from the server or the device. Raised once after each bind.
  base::SharedEvent<void()> OnInitialized{"OnInitialized"};
  // The active container has data. Raised once after each bind of the container.
  base::SharedEvent<void()> OnActiveContainerReady{"OnActiveContainerReady"};
  base::SharedEvent<void()> OnSynced{"OnSynced"};  // raised after a sync with the server
  base::SharedEvent<void()> OnInstanceBound{"OnInstanceBound"};
  base::SharedEvent<void()> OnContainersChanged{"OnContainersChanged"};
  // The unlock of a track of rewards was discarded, and will never be sent again. The player may have paid for it.
  base::SharedEvent<void(const BattlePassDiscardedUnlock&)> OnPendingUnlockDiscarded{"OnPendingUnlockDiscarded"};
  base::SharedEvent<void(const BattlePassData&)> OnFinishedBattlePassDetected{"OnFinishedBattlePassDetected"};
};

}  // namespace server
