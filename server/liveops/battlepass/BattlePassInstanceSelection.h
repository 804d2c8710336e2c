#pragma once
#include "server/liveops/FeatureInstance.h"

namespace server {

// One container that the server has for the player.
struct BattlePassInstanceInfo {
  std::string ContainerId;
  std::optional<std::string> InstanceId;  // empty for a permanent instance
  std::string State;                      // the name of StateKind
  std::optional<FeatureState> StateKind;
  bool IsPermanent = false;
  std::optional<FeatureState> GetResolvedLifecycleState() const;  // derived from State if StateKind is empty
};

// Which season to show to the player. Ids are empty if there is none.
struct BattlePassActiveContainerResolution {
  std::string RunningOrPermanentSlotId, FinishedSlotId;  // the first of each kind; announced ones count as running
  std::string PreferredContainerId;
  bool ShouldNotifyFinishedOnly = false;  // a season is over and no other one runs
  bool IsLifecycleUnspecified = false;    // there are containers, but none is running or finished
  bool HasRunningAndFinishedSlots() const { return !RunningOrPermanentSlotId.empty() && !FinishedSlotId.empty(); }
};

class BattlePassInstanceSelection {
 public:
  using Instances = std::vector<BattlePassInstanceInfo>;
  static BattlePassActiveContainerResolution ResolveActiveContainer(const Instances& instances);
  // Returns the running container, else the finished one, else the first.
  static std::string ComputePreferredId(const Instances& instances, const std::string& runningOrPermanentId,
                                        const std::string& finishedId);
};

}  // namespace server
