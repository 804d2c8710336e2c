/*
 * Names the fields of the quest's records for storage and transfer, and lets the cache drop
 * containers that are no longer wanted or tell that it holds nothing. A new per-container map
 * needs an entry in the field list, in KeepOnly and in IsEmpty.
 */
#include "server/liveops/lavaquest/LavaQuestData.h"

#include "server/liveops/LiveOpsCaches.h"

namespace server {
ENUM_NAMES(LavaQuestRunState, Unspecified, Active, Won, Lost, Claimed)
RECORD_FIELDS(LavaQuestRun, RunId, CurrentStep, CurrentSurvivors, State, Claimed, Prize, SurvivorsPerStep, EarnedReward,
              ResurrectCount)
RECORD_FIELDS(LavaQuestResurrectSettings, MaxResurrect)
RECORD_FIELDS(LavaQuestRunFailuresConfig, MaxFailures, FailureCooldownSeconds)
RECORD_FIELDS(LavaQuestInfo, CurrentCycleTiming, TotalLevels, TotalParticipants, Prize, Tags, ResurrectSettings,
              FailureConfig)
RECORD_FIELDS(LavaQuestData, Run, Cooldown, StartedCount, Info)
RECORD_FIELDS(LavaQuestAnalyticsEmitState, StepReachedRunId, StepReachedLiveOpsStep)
RECORD_FIELDS(LavaQuestDataCache, SchemaVersion, DataByContainerId, LostAtUtcByContainerId, TrueLossAtUtcByContainerId,
              CooldownSecondsByContainerId, LastSyncTrustedAtUtcByContainerId, AnalyticsEmitStateByContainerId)

std::size_t LavaQuestDataCache::KeepOnly(const std::vector<std::string>& containerIds) {
  // The fold handles the maps one after another, although their value types differ, and ignores
  // their results.
  const auto prune = [&](auto&... maps) { (PruneSidecar(maps, containerIds), ...); };
  prune(LostAtUtcByContainerId, TrueLossAtUtcByContainerId, CooldownSecondsByContainerId,
        LastSyncTrustedAtUtcByContainerId, AnalyticsEmitStateByContainerId);
  // Only the result for the quest data is returned; entries removed from the other maps do not
  // show in it.
  return PruneSidecar(DataByContainerId, containerIds);
}

// SchemaVersion is left out, as it is set even in a new cache.
bool LavaQuestDataCache::IsEmpty() const {
  return DataByContainerId.empty() && LostAtUtcByContainerId.empty() && TrueLossAtUtcByContainerId.empty() &&
         CooldownSecondsByContainerId.empty() && LastSyncTrustedAtUtcByContainerId.empty() &&
         AnalyticsEmitStateByContainerId.empty();
}

}  // namespace server
