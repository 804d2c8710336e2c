#include "server/liveops/battlepass/BattlePassDataCache.h"

#include "server/liveops/LiveOpsCaches.h"

namespace server {
RECORD_FIELDS(BattlePassDataCache, SchemaVersion, DataByContainerId, InstanceIdByContainerId,
              HasSyncedOnceByContainerId, LastSyncTrustedAtUtcByContainerId, LastStepReachedEmittedByContainerAndTrack)

bool BattlePassDataCache::HasSyncedOnce(const std::string& containerId) const {
  const auto known = HasSyncedOnceByContainerId.find(containerId);
  return known != HasSyncedOnceByContainerId.end() && known->second;
}

void BattlePassDataCache::Forget(const std::string& containerId) {
  DataByContainerId.erase(containerId);
  HasSyncedOnceByContainerId.erase(containerId);
  LastSyncTrustedAtUtcByContainerId.erase(containerId);
  LastStepReachedEmittedByContainerAndTrack.erase(containerId);
}

std::size_t BattlePassDataCache::KeepOnly(const std::vector<std::string>& containerIds) {
  PruneSidecar(HasSyncedOnceByContainerId, containerIds);
  PruneSidecar(LastSyncTrustedAtUtcByContainerId, containerIds);
  PruneSidecar(LastStepReachedEmittedByContainerAndTrack, containerIds);
  return PruneSidecar(DataByContainerId, containerIds);
}

bool BattlePassDataCache::IsEmpty() const {
  return DataByContainerId.empty() && HasSyncedOnceByContainerId.empty() && LastSyncTrustedAtUtcByContainerId.empty() &&
         LastStepReachedEmittedByContainerAndTrack.empty();
}

}  // namespace server
