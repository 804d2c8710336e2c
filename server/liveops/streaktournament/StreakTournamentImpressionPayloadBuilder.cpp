/*
 * Computes the single values that describe a tournament to analytics: track progress, multiplier,
 * rank, dates and time left. The functions keep no state and can be called in any order.
 * BuildTracksJson combines three of the others into one JSON text. Missing input leads to a
 * neutral value, such as 0, a multiplier of 1 or no dates, so callers need not check first.
 */
#include "server/liveops/streaktournament/StreakTournamentImpressionPayloadBuilder.h"

#include <algorithm>

#include "sdk/analytics/Properties.h"

namespace server {
using Builder = StreakTournamentImpressionPayloadBuilder;

std::string Builder::BuildTracksJson(const StreakTournamentData* data) {
  // Null covers both missing data and data without a race; the helpers below accept it and give 0.
  const Race race = data && data->Race ? &*data->Race : nullptr;
  return sdk::Value(std::vector<sdk::Properties>{{{"track_id", "milestone"},
                                                  {"participation_count", data ? data->CycleParticipationCount : 0},
                                                  {"current_step", ComputeMilestoneCurrentStep(race)},
                                                  {"completed_rewards", ComputeCompletedRewards(race)},
                                                  {"track_length", ComputeTrackLength(race)}}})
      .ToJson();
}

int Builder::ComputeMilestoneCurrentStep(Race race) {
  int reached = 0;
  // Without a race the loop runs over an empty list, so `race` is not dereferenced in the body.
  for (const StreakTournamentMilestone& one : race ? race->Milestones : std::vector<StreakTournamentMilestone>()) {
    if (one.RequiredProgress <= race->Progress) reached = std::max(reached, one.MilestoneNum);
  }
  return reached;
}
int Builder::ComputeCompletedRewards(Race race) { return race ? race->LastClaimedMilestoneNum : 0; }
int Builder::ComputeTrackLength(Race race) { return race ? static_cast<int>(race->Milestones.size()) : 0; }

int Builder::GetMultiplierValue(Race race, int step) {
  // The empty list must be caught here: `last` would be -1, and std::clamp is undefined if the
  // upper bound is below the lower one.
  if (!race || race->StreakMultipliers.empty()) return 1;
  const int last = static_cast<int>(race->StreakMultipliers.size()) - 1;
  // With multipliers 1, 2 and 5, step 1 gives 2, step 7 gives 5 and step -1 gives 1.
  return race->StreakMultipliers[static_cast<std::size_t>(std::clamp(step, 0, last))];
}

int Builder::ResolveLeaderboardPosition(Race race, const std::string& localUserId) {
  if (!race || localUserId.empty()) return 0;
  const auto own = std::ranges::find(race->Leaderboard, localUserId, &PlayerData::Id);
  return own != race->Leaderboard.end() ? std::max(own->PositionInRanking, 0) : 0;
}

std::string Builder::FormatLiveOpsDatetimeUtc(base::Date utc) { return utc.ToText(); }

std::optional<Builder::CycleDatetimes> Builder::TryComputeCycleDatetimes(const std::optional<CycleTiming>& timing,
                                                                         std::optional<base::Date> syncAnchorUtc) {
  // Start and end are given together or not at all.
  if (!timing || !syncAnchorUtc) return {};
  // A positive delta lies before the sync: 600 is ten minutes earlier, -600 ten minutes later.
  const auto at = [&](int delta) { return FormatLiveOpsDatetimeUtc(syncAnchorUtc->AddSeconds(-double(delta))); };
  return CycleDatetimes{at(timing->StartDeltaSeconds), at(timing->EndDeltaSeconds)};
}

int Builder::ComputeDurationRemainingSeconds(double seconds) {
  // Limited before the cast, because converting a double outside the range of int is undefined.
  // 12.9 becomes 12, and a negative time becomes 0.
  return static_cast<int>(std::clamp(seconds, 0.0, double(std::numeric_limits<int>::max())));
}

}  // namespace server
