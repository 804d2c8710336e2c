#include "server/liveops/battlepass/BattlePassDataInspection.h"

#include <algorithm>
#include <ranges>

#include "base/Letters.h"

namespace server {
using Amounts = std::map<std::string, int>;

static Amounts::const_iterator FindRequirement(const Amounts& requirements) {
  const auto isTokens = [](const auto& one) { return base::IsSameInAnyCase(one.first, "tokens"); };
  const auto tokens = std::ranges::find_if(requirements, isTokens);
  return tokens == requirements.end() && requirements.size() == 1 ? requirements.begin() : tokens;
}

int BattlePassDataInspection::GetTokenRequirementThreshold(const Amounts& requirements) {
  const auto required = FindRequirement(requirements);
  return required != requirements.end() ? required->second : 0;
}

int BattlePassDataInspection::GetBalanceForRequirementKey(const Amounts& balance, const Amounts& requirements) {
  const auto required = FindRequirement(requirements);
  const auto owned = required != requirements.end() ? balance.find(required->first) : balance.end();
  return owned != balance.end() ? owned->second : 0;
}

std::optional<int> BattlePassDataInspection::GetHighestSatisfiedMilestoneByTokens(const std::string& trackId,
                                                                                  const Amounts& balance,
                                                                                  const BattlePassData& data) {
  const auto track = data.Tracks.find(trackId);
  if (trackId.empty() || track == data.Tracks.end()) return std::nullopt;
  for (const auto& [num, milestone] : track->second.Milestones | std::views::reverse) {
    const Amounts& required = milestone.Requirements;
    if (GetBalanceForRequirementKey(balance, required) >= GetTokenRequirementThreshold(required)) return num;
  }
  return std::nullopt;
}

std::vector<BattlePassDataInspection::Found> BattlePassDataInspection::GetMilestonesByStatus(
    const BattlePassData& data, const std::string& trackId, BattlePassMilestoneStatus status) {
  std::vector<Found> found;
  for (const auto& [id, track] : data.Tracks) {
    if (!trackId.empty() && id != trackId) continue;
    for (const auto& [num, milestone] : track.Milestones) {
      if (milestone.Status == status) found.push_back({id, num, milestone});
    }
  }
  return found;
}

}  // namespace server
