#include "server/liveops/FeatureInstance.h"

namespace server {
ENUM_NAMES(FeatureState, NotStarted, Anticipation, Running, Finished)

std::vector<FeatureInstanceContainerEntry> FeatureInstanceContainerFilter::Enumerate(
    const FeatureInstanceListResult& list, const std::string& featureId) {
  const auto matches = [&](const auto& instance) {
    return instance.FeatureId == featureId && !instance.ContainerId.empty();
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
  const std::lock_guard lock(mutex_);
  const auto found = instances_.find(containerId);
  return found != instances_.end() ? std::optional(found->second) : std::nullopt;
}

}  // namespace server
