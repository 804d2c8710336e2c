/*
 * Ties the tournament's records and the race status to the field lists and names by which they are
 * stored, and trims the stored cache to a given set of containers. The cache is four maps with the
 * container id as their shared key, so a container's state is spread over them and has to be
 * pruned from them together.
 */
#include "server/liveops/streaktournament/StreakTournamentData.h"

#include "server/liveops/LiveOpsCaches.h"

namespace server {
ENUM_NAMES(StreakTournamentRaceStatus, Running, Finished)
RECORD_FIELDS(StreakTournamentInfo, Timing, CycleId, Tags)
RECORD_FIELDS(StreakTournamentMilestone, MilestoneNum, RequiredProgress, Rewards, Tags)
RECORD_FIELDS(StreakTournamentProgressItem, ItemId, EarnedScore)
RECORD_FIELDS(StreakTournamentLeaderboardRankReward, Rank, Rewards)
RECORD_FIELDS(StreakTournamentRaceData, CycleId, Progress, CurrentMultiplierStep, Milestones, LastClaimedMilestoneNum,
              Leaderboard, ProgressItems, StreakMultipliers, LeaderboardRewards)
RECORD_FIELDS(StreakTournamentData, CurrentCycleInfo, Status, Race, CycleParticipationCount)
RECORD_FIELDS(StreakTournamentDataCache, SchemaVersion, DataByContainerId, LastSyncTrustedAtUtcByContainerId,
              EndedCycleIdByContainerId, UntoldMilestonesByContainerId)

std::size_t StreakTournamentDataCache::KeepOnly(const std::vector<std::string>& containerIds) {
  // An entry left here would outlive its container and be applied again if the same id came back.
  PruneSidecar(LastSyncTrustedAtUtcByContainerId, containerIds);
  PruneSidecar(EndedCycleIdByContainerId, containerIds);
  PruneSidecar(UntoldMilestonesByContainerId, containerIds);
  // Pruned last because its result is the one returned; what the other three maps lose is not part
  // of it.
  return PruneSidecar(DataByContainerId, containerIds);
}

bool StreakTournamentDataCache::IsEmpty() const {
  return DataByContainerId.empty() && LastSyncTrustedAtUtcByContainerId.empty() && EndedCycleIdByContainerId.empty();
}

}  // namespace server
