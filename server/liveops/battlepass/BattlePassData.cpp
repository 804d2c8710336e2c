#include "server/liveops/battlepass/BattlePassData.h"

#include "server/liveops/battlepass/BattlePassDataInspection.h"

namespace server {
ENUM_NAMES(BattlePassMilestoneStatus, Unclaimed, Claimed)
RECORD_FIELDS(BattlePassMilestoneData, Num, IsClaimed, Tags, Requirements, Rewards)
RECORD_FIELDS(BattlePassTrackData, Locked, Milestones)
RECORD_FIELDS(BattlePassInfiniteRewardConfig, Enabled, Requirements, Rewards, MaxClaims)
RECORD_FIELDS(BattlePassData, Balance, Tracks, InfiniteClaimCount, Tags, InfiniteReward)

int BattlePassData::HighestSatisfiedStep(const std::string& trackId) const {
  const auto track = Tracks.find(trackId);
  if (track == Tracks.end()) return -1;
  const auto& milestones = track->second.Milestones;
  int step = static_cast<int>(milestones.size()) - 1;
  while (step >= 0 && !BattlePassDataInspection::IsSatisfied(milestones[static_cast<std::size_t>(step)], Balance))
    --step;
  return step;
}

}  // namespace server
