#pragma once
#include "server/liveops/FeatureInstance.h"

namespace server {

// One container that the server has for the player.
struct BattlePassInstanceInfo {
  std::string ContainerId;
  std::optional<std::string> InstanceId;  // none for a permanent one
  std::string State;                      // the name of the next
  std::optional<FeatureState> StateKind;
  bool IsPermanent = false;
  std::optional<FeatureState> GetResolvedLifecycleState() const;  // by the name, when only that is known
};

// Which season the player sees. Ids are empty when there is none.
struct BattlePassActiveContainerResolution {
  std::string RunningOrPermanentSlotId, FinishedSlotId;  // the first of each kind
  std::string PreferredContainerId;
  bool ShouldNotifyFinishedOnly = false;  // the season is over, and no other one has begun
  bool IsLifecycleUnspecified = false;    // neither
  bool HasRunningAndFinishedSlots() const { return !RunningOrPermanentSlotId.empty() && !FinishedSlotId.empty(); }
};

class BattlePassInstanceSelection {
 public:
  using Instances = std::vector<BattlePassInstanceInfo>;
  static BattlePassActiveContainerResolution ResolveActiveContainer(const Instances& instances);
  // The running one, else the finished one, else the first.
  static std::string ComputePreferredId(const Instances& instances, const std::string& runningOrPermanentId,
                                        const std::string& finishedId);
};

}  // namespace server
