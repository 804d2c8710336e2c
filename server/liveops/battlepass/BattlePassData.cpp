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
  const auto track = Tracks.find(trackId);
  if (trackId.empty() || track == Tracks.end()) return -1;
  int step = 0, highest = -1;
  for (const auto& [num, milestone] : track->second.Milestones) {
    if (BattlePassDataInspection::IsSatisfied(milestone, Balance)) highest = step;
    ++step;
  }
  return highest;
}

}  // namespace server
