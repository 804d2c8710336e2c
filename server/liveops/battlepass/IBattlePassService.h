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
  bool FromCache = false;  // the server could not be reached
  static BattlePassSyncResult FromServer(std::shared_ptr<const BattlePassData> data) {
    return {std::move(data), false};
  }
  static BattlePassSyncResult FromCachedData(std::shared_ptr<const BattlePassData> data) {
    return {std::move(data), true};
  }
};

// The season of one container, as the server has it; what was claimed once stays claimed. From any thread, and its
// event comes on any.
class IBattlePassContainer {
 public:
  using Data = std::shared_ptr<const BattlePassData>;
  virtual ~IBattlePassContainer() = default;
  virtual const std::string& ContainerId() const = 0;
  virtual const std::string& BackendInstanceId() const = 0;
  virtual bool HasSyncedOnce() const = 0;  // also before a restart
  virtual Data CurrentData() const = 0;    // none before the first answer; what is handed out never changes
  bool IsInitialized() const { return HasSyncedOnce() && CurrentData(); }
  // For the game that has claimed a reward: the next sync tells the server.
  virtual void SetCurrentData(BattlePassData data) = 0;
  // With what the player has; one at a time. The service does it for the active container, and tells of it.
  virtual base::SharedTask<sdk::Result<BattlePassSyncResult, BattlePassError>> SyncAsync(
      std::map<std::string, int> balance = {}, base::CancellationToken token = {}) = 0;

  base::SharedEvent<void(Data)> OnDataUpdated{"OnDataUpdated"};
};

// What the tools of testers know of the service.
class IBattlePassServiceHooks {
 public:
  virtual ~IBattlePassServiceHooks() = default;
};

// The player's battle passes, one of which is active. Found in the service registry while the module runs, which binds,
// chooses and syncs them after each sign-in. From any thread, and its events come on any.
class IBattlePassService {
 public:
  using ContainerMap = LiveOpsContainerMap<IBattlePassContainer>;
  struct Mapping {
    std::string ContainerId;
    std::string InstanceId = ContainerId;  // blank: the one that it had last
    bool operator==(const Mapping&) const = default;
  };
  virtual ~IBattlePassService() = default;

  virtual ContainerMap Containers() = 0;
  virtual base::SharedTask<> BindContainerIds(std::vector<Mapping> mappings) = 0;  // exactly these from now on
  virtual void SetActiveContainerId(const std::string& containerId) = 0;           // throws when it is not bound
  virtual std::string ActiveContainerId() = 0;                                     // empty for none
  // Of the active one, with what the player has. Fails when there is none.
  virtual base::SharedTask<sdk::Result<BattlePassSyncResult, BattlePassError>> SyncAsync(
      std::map<std::string, int> balance = {}, base::CancellationToken token = {}) = 0;
  virtual void NotifyFinishedBattlePassDetected() = 0;
  virtual base::SharedTask<> ShutdownAsync() = 0;

  base::SharedEvent<void()> OnInitialized{"OnInitialized"};                    // once for each set of containers
  base::SharedEvent<void()> OnActiveContainerReady{"OnActiveContainerReady"};  // once for each container
  base::SharedEvent<void()> OnSynced{"OnSynced"};                              // with the server
  base::SharedEvent<void()> OnInstanceBound{"OnInstanceBound"};
  base::SharedEvent<void()> OnContainersChanged{"OnContainersChanged"};
  // What the player has paid for perhaps, and the server will never hear of.
  base::SharedEvent<void(const BattlePassDiscardedUnlock&)> OnPendingUnlockDiscarded{"OnPendingUnlockDiscarded"};
  base::SharedEvent<void(const BattlePassData&)> OnFinishedBattlePassDetected{"OnFinishedBattlePassDetected"};
};

}  // namespace server
