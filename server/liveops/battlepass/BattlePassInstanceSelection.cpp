#include "server/liveops/battlepass/BattlePassInstanceSelection.h"

#include <charconv>

#include "server/liveops/battlepass/BattlePassLogger.h"

namespace server {

std::optional<FeatureState> BattlePassInstanceInfo::GetResolvedLifecycleState() const {
  if (StateKind) return StateKind;
  for (const auto& entry : NamesOf(FeatureState()).entries) {
    if (State == entry.name) return static_cast<FeatureState>(entry.value);
  }
  int number = 0;
  const char* const end = State.data() + State.size();
  const auto read = std::from_chars(State.data(), end, number);
  return !State.empty() && read.ec == std::errc() && read.ptr == end ? std::optional(static_cast<FeatureState>(number))
                                                                     : std::nullopt;
}

BattlePassActiveContainerResolution BattlePassInstanceSelection::ResolveActiveContainer(const Instances& instances) {
  if (instances.empty()) return {};
  BattlePassActiveContainerResolution found;
  std::string& running = found.RunningOrPermanentSlotId;
  std::string& finished = found.FinishedSlotId;
  for (const BattlePassInstanceInfo& instance : instances) {
    const auto state = instance.IsPermanent ? FeatureState::Running : instance.GetResolvedLifecycleState();
    if (!state) continue;
    if (state == FeatureState::Running || state == FeatureState::Anticipation) {
      if (running.empty()) running = instance.ContainerId;
    } else if (state == FeatureState::Finished) {
      if (finished.empty()) finished = instance.ContainerId;
    } else {
      BattlePassLog().Warn(
          "Unexpected FeatureState '{}' for container '{}'. Treating as non-preferential for active selection.",
          base::NameOf(*state), instance.ContainerId);
    }
  }
  found.PreferredContainerId = ComputePreferredId(instances, running, finished);
  found.ShouldNotifyFinishedOnly = running.empty() && !finished.empty();
  found.IsLifecycleUnspecified = running.empty() && finished.empty();
  return found;
}

std::string BattlePassInstanceSelection::ComputePreferredId(const Instances& instances,
                                                            const std::string& runningOrPermanentId,
                                                            const std::string& finishedId) {
  if (!runningOrPermanentId.empty()) return runningOrPermanentId;
  if (!finishedId.empty()) return finishedId;
  return instances.empty() ? "" : instances.front().ContainerId;
}

}  // namespace server
