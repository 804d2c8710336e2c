#include "server/liveops/FeatureInstance.h"

namespace server {
ENUM_NAMES(FeatureState, NotStarted, Anticipation, Running, Finished)

bool FeatureInstanceContainerFilter::Matches(const std::string& entryFeatureId, const std::string& containerId,
                                             const std::string& targetFeatureId) {
  return entryFeatureId == targetFeatureId && !containerId.empty();
}

std::vector<FeatureInstanceContainerEntry> FeatureInstanceContainerFilter::Enumerate(
    const FeatureInstanceListResult& list, const std::string& featureId) {
  const auto matches = [&](const auto& instance) {
    return Matches(instance.FeatureId, instance.ContainerId, featureId);
  };
  std::vector<FeatureInstanceContainerEntry> entries;
  for (const FeatureInstance& instance : list.Instances) {
    if (!matches(instance)) continue;
    entries.push_back({instance.ContainerId, instance.InstanceId, false, instance.State, instance.ConfigVersion});
  }
  for (const PermanentInstance& instance : list.PermanentInstances) {
    if (!matches(instance)) continue;
    entries.push_back({instance.ContainerId, instance.ContainerId, true, {}, instance.ConfigVersion});
  }
  return entries;
}

std::vector<std::string> FeatureInstanceContainerFilter::ContainerIds(
    const std::vector<FeatureInstanceContainerEntry>& entries) {
  std::vector<std::string> ids;
  for (const FeatureInstanceContainerEntry& entry : entries) ids.push_back(entry.ContainerId);
  return ids;
}

void FeatureInstanceAssociationCache::UpdateFromList(const std::vector<FeatureInstanceContainerEntry>& entries) {
  std::map<std::string, std::string> instances;
  for (const FeatureInstanceContainerEntry& entry : entries) {
    if (entry.IsPermanent) {
      instances.try_emplace(entry.ContainerId, entry.InstanceId);
    } else {
      instances[entry.ContainerId] = entry.InstanceId;
    }
  }
  const std::lock_guard lock(mutex_);
  instances_ = std::move(instances);
}

std::optional<std::string> FeatureInstanceAssociationCache::TryGetInstanceId(const std::string& containerId) const {
  if (containerId.empty()) return std::nullopt;
  const std::lock_guard lock(mutex_);
  const auto found = instances_.find(containerId);
  return found != instances_.end() ? std::optional(found->second) : std::nullopt;
}

}  // namespace server
