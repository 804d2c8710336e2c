/*
 * Turns a snapshot of a container's race into the properties of the two analytics events. Both
 * public methods go through Describe, which fills in the common values and embeds the text from
 * Tracks, and then differ only in the step, the rewards and the last-step flag. The snapshot must
 * hold data with a race, since both are dereferenced without a test. Nothing is stored between
 * calls.
 */
#include "server/liveops/streaktournament/StreakTournamentEvents.h"

#include <algorithm>

#include "server/liveops/LiveOpsRewards.h"

namespace server {
using Milestone = StreakTournamentMilestone;

static std::string Tracks(const StreakTournamentData& data) {
  const StreakTournamentRaceData& race = *data.Race;
  int reached = 0;
  for (const Milestone& one : race.Milestones) {
    // Takes the highest number reached rather than the last one found, so the order of the list
    // does not matter. With progress 25 and milestones 1, 2 and 3 at 10, 20 and 30, the result is
    // 2; with none reached it stays 0.
    if (one.RequiredProgress <= race.Progress) reached = std::max(reached, one.MilestoneNum);
  }
  // A list with a single track, turned into JSON text because the event carries it as one
  // property.
  return sdk::Value(std::vector<sdk::Properties>{{{"track_id", "milestone"},
                                                  {"participation_count", data.CycleParticipationCount},
                                                  {"current_step", reached},
                                                  {"completed_rewards", race.LastClaimedMilestoneNum},
                                                  {"track_length", race.Milestones.size()}}})
      .ToJson();
}

static int PositionOf(const std::string& userId, const std::vector<PlayerData>& leaderboard) {
  const auto own = std::ranges::find(leaderboard, userId, &PlayerData::Id);
  // 0 means no known position. An empty user id gives 0 even if an entry of the leaderboard has an
  // empty id too, and a negative position is raised to 0.
  return own == leaderboard.end() || userId.empty() ? 0 : std::max(own->PositionInRanking, 0);
}

// The same for both, without and with the step that it is about.
static sdk::Properties Describe(const StreakTournamentEvents::Moment& moment, const char* trackId, int step,
                                const std::map<std::string, int>& rewards) {
  const StreakTournamentData& data = *moment.data;
  const StreakTournamentRaceData& race = *data.Race;
  std::string start, end;
  std::int64_t secondsLeft = 0;
  // Without the sync moment or the timing, both dates stay empty and the time left stays 0, but
  // the event is still built.
  if (moment.syncedAt && data.CurrentCycleInfo && data.CurrentCycleInfo->Timing) {
    const CycleTiming& timing = *data.CurrentCycleInfo->Timing;
    // The deltas count back from the sync, so a moment still to come has a negative one. Synced at
    // 12:00 with an end delta of -3600, the cycle ends at 13:00; at 12:45, 900 seconds are left.
    const base::Date endsAt = moment.syncedAt->AddSeconds(-double(timing.EndDeltaSeconds));
    start = moment.syncedAt->AddSeconds(-double(timing.StartDeltaSeconds)).ToText();
    end = endsAt.ToText();
    // A cycle that is already over gives 0 instead of a negative time. Fractions of a second are
    // cut off.
    secondsLeft = std::max<std::int64_t>(0, static_cast<std::int64_t>(endsAt.SecondsSince(moment.now)));
  }
  return {{"name", "streak_tournament"},
          {"track_id", trackId},
          {"current_step", step},
          {"rewards", RewardItems(rewards)},
          {"feature_instance_id", moment.featureInstanceId.empty() ? "unknown" : moment.featureInstanceId},
          {"token_balance", race.Progress},
          {"multiplier", race.Multiplier()},
          {"streak_length", race.CurrentMultiplierStep},
          {"leaderboard_position", PositionOf(moment.localUserId, race.Leaderboard)},
          {"duration_remaining", secondsLeft},
          {"live_ops_start_datetime", start},
          {"live_ops_end_datetime", end},
          {"tracks", Tracks(data)}};
}

sdk::Properties StreakTournamentEvents::StepReached(const Moment& moment, const Milestone& milestone) {
  const auto isLater = [&](const Milestone& other) { return other.MilestoneNum > milestone.MilestoneNum; };
  sdk::Properties event = Describe(moment, "milestone", milestone.MilestoneNum, milestone.Rewards);
  // True for the highest number, wherever it stands in the list: of 1, 2 and 3 only 3 is the last
  // step. It is also true if the race lists no milestones.
  event["is_last_step"] = std::ranges::none_of(moment.data->Race->Milestones, isLater);
  return event;
}

sdk::Properties StreakTournamentEvents::Ended(const Moment& moment) {
  const StreakTournamentRaceData& race = *moment.data->Race;
  const auto claimed = std::ranges::find(race.Milestones, race.LastClaimedMilestoneNum, &Milestone::MilestoneNum);
  // A last claimed number of 0 means that nothing was claimed, and the number may be absent from
  // the list. In both cases the rewards are empty, and the iterator is not dereferenced.
  const bool hasClaimed = race.LastClaimedMilestoneNum > 0 && claimed != race.Milestones.end();
  return Describe(moment, "streak_tournament", 1, hasClaimed ? claimed->Rewards : std::map<std::string, int>());
}

}  // namespace server
