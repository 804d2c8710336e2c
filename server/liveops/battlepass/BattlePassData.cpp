#include "server/liveops/battlepass/BattlePassData.h"

#include "base/NumberedMap.h"
#include "server/liveops/battlepass/BattlePassDataInspection.h"

namespace server {
ENUM_NAMES(BattlePassMilestoneStatus, Unclaimed, Claimed)
RECORD_FIELDS(BattlePassMilestoneData, Status, Tags, Requirements, Rewards)
RECORD_FIELDS(BattlePassTrackData, Locked, Milestones)
RECORD_FIELDS(BattlePassInfiniteRewardConfig, Enabled, Requirements, Rewards, MaxClaims)
RECORD_FIELDS(BattlePassData, Balance, Tracks, InfiniteClaimCount, Tags, InfiniteReward)

int BattlePassData::HighestSatisfiedStep(const std::string& trackId) const {
  const auto highest = BattlePassDataInspection::GetHighestSatisfiedMilestoneByTokens(trackId, Balance, *this);
  if (!highest) return -1;
  const auto& milestones = Tracks.at(trackId).Milestones;
  return static_cast<int>(std::distance(milestones.begin(), milestones.find(*highest)));
}

}  // namespace server
