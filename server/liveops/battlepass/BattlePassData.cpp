#include "server/liveops/battlepass/BattlePassData.h"

#include <algorithm>

#include "base/Letters.h"

namespace server {
RECORD_FIELDS(BattlePassMilestoneData, Num, IsClaimed, Tags, Requirements, Rewards)
RECORD_FIELDS(BattlePassTrackData, Locked, Milestones)
RECORD_FIELDS(BattlePassInfiniteRewardConfig, Enabled, Requirements, Rewards, MaxClaims)
RECORD_FIELDS(BattlePassData, Balance, Tracks, InfiniteClaimCount, Tags, InfiniteReward)

// Tokens count, or the one thing that is asked for; more than that cannot be compared and counts as met.
static bool IsSatisfied(const BattlePassMilestoneData& milestone, const std::map<std::string, int>& balance) {
  const auto& needs = milestone.Requirements;
  const auto isTokens = [](const auto& need) { return base::IsSameInAnyCase(need.first, "tokens"); };
  auto need = std::ranges::find_if(needs, isTokens);
  if (need == needs.end() && needs.size() == 1) need = needs.begin();
  if (need == needs.end()) return true;
  const auto owned = balance.find(need->first);
  return (owned != balance.end() ? owned->second : 0) >= need->second;
}

int BattlePassData::HighestSatisfiedStep(const std::string& trackId) const {
  const auto track = Tracks.find(trackId);
  if (track == Tracks.end()) return -1;
  const auto& milestones = track->second.Milestones;
  int step = static_cast<int>(milestones.size()) - 1;
  while (step >= 0 && !IsSatisfied(milestones[static_cast<std::size_t>(step)], Balance)) --step;
  return step;
}

}  // namespace server
