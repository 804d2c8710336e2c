/*
 * Builds the two gameplay events as objects and turns such an object into analytics properties. A
 * Create method has Describe fill in the common values from the moment, using the impression
 * builder's functions, and then adds the event name, track, step and rewards. The result is handed
 * out as a pointer to const, so everything has to be set before the return. The To methods later
 * copy the fields into properties without computing anything. Missing data or a missing race is
 * replaced by an empty race, so an event is still created.
 */
#include "server/liveops/streaktournament/StreakTournamentLiveOpsGameplayEvent.h"

#include <algorithm>

#include "server/liveops/LiveOpsRewards.h"
#include "server/liveops/streaktournament/StreakTournamentImpressionPayloadBuilder.h"

namespace server {
using Builder = StreakTournamentLiveOpsGameplayPayloadBuilder;
using Event = StreakTournamentLiveOpsGameplayEvent;
using Milestone = StreakTournamentMilestone;

sdk::Properties Event::ToLiveOpsEndedParameters() const {
  return {{"name", Name},
          {"track_id", TrackId},
          {"current_step", CurrentStep},
          {"rewards", Rewards},
          {"feature_instance_id", FeatureInstanceId},
          {"token_balance", TokenBalance},
          {"multiplier", Multiplier},
          {"streak_length", StreakLength},
          {"leaderboard_position", LeaderboardPosition},
          {"duration_remaining", DurationRemaining},
          {"live_ops_start_datetime", LiveOpsStartDatetime},
          {"live_ops_end_datetime", LiveOpsEndDatetime},
          {"tracks", TracksJson}};
}

sdk::Properties Event::ToLiveOpsStepReachedParameters() const {
  // Starts from the parameters of the ended event, so a property added there appears in this event
  // as well.
  sdk::Properties parameters = ToLiveOpsEndedParameters();
  parameters["is_last_step"] = IsLastStep;
  return parameters;
}

static const StreakTournamentRaceData& RaceOf(const Builder::Moment& moment) {
  // Static because the function returns a reference, which must stay valid after the call. It
  // stands for a race without progress, milestones or leaderboard.
  static const StreakTournamentRaceData none;
  return moment.data && moment.data->Race ? *moment.data->Race : none;
}

// Fills in the values that both events have.
static std::shared_ptr<Event> Describe(const Builder::Moment& moment) {
  using Values = StreakTournamentImpressionPayloadBuilder;
  const StreakTournamentRaceData& race = RaceOf(moment);
  const auto cycle = moment.data ? moment.data->CurrentCycleInfo : std::nullopt;
  const auto event = std::make_shared<Event>();
  event->Name = "streak_tournament";
  // An empty id is replaced by a fixed word, so the property is never an empty text.
  event->FeatureInstanceId = moment.featureInstanceId.empty() ? "unknown" : moment.featureInstanceId;
  event->TokenBalance = race.Progress;
  // The step is an index into the race's multipliers, while the streak length below is the step
  // itself. With multipliers 1, 2 and 5 and step 4, the multiplier is 5 and the streak length 4.
  // An empty race gives a multiplier of 1.
  event->Multiplier = Values::GetMultiplierValue(&race, race.CurrentMultiplierStep);
  event->StreakLength = race.CurrentMultiplierStep;
  event->LeaderboardPosition = Values::ResolveLeaderboardPosition(&race, moment.localUserId);
  // Uses the seconds given in the moment and does not derive them from the dates below, so the
  // time left can be known while the dates are not.
  event->DurationRemaining = Values::ComputeDurationRemainingSeconds(moment.secondsUntilCycleEnd);
  const auto dates = Values::TryComputeCycleDatetimes(cycle ? cycle->Timing : std::nullopt, moment.syncAnchorUtc);
  // Copies both texts at once. Without the timing or the sync moment, both keep the values of a
  // new event.
  if (dates) std::tie(event->LiveOpsStartDatetime, event->LiveOpsEndDatetime) = std::tie(dates->Start, dates->End);
  // The pointer may be null here; the track then has 0 for all its numbers.
  event->TracksJson = Values::BuildTracksJson(moment.data.get());
  return event;
}

std::shared_ptr<const IStreakTournamentStepReachedEvent> Builder::CreateStepReachedEvent(const Moment& moment,
                                                                                         const Milestone& milestone) {
  const std::shared_ptr<Event> event = Describe(moment);
  event->Event = IStreakTournamentStepReachedEvent::DefaultName;
  event->TrackId = "milestone";
  event->CurrentStep = milestone.MilestoneNum;
  event->Rewards = BuildRewardsForMilestone(milestone);
  // Compares with the milestones of the moment's race, so `milestone` should come from the same
  // race.
  event->IsLastStep = ComputeIsLastStep(milestone, RaceOf(moment));
  return event;
}

std::shared_ptr<const IStreakTournamentEndedEvent> Builder::CreateEndedEvent(const Moment& moment) {
  const std::shared_ptr<Event> event = Describe(moment);
  event->Event = IStreakTournamentEndedEvent::DefaultName;
  event->TrackId = "streak_tournament";
  // A fixed step, since this event is about the whole tournament and not about a milestone.
  // IsLastStep is not set, as the ended parameters leave it out.
  event->CurrentStep = 1;
  event->Rewards = BuildRewardsForLastClaimedMilestone(RaceOf(moment));
  return event;
}

std::vector<sdk::Properties> Builder::BuildRewardsForMilestone(const Milestone& milestone) {
  return RewardItems(milestone.Rewards);
}

std::vector<sdk::Properties> Builder::BuildRewardsForLastClaimedMilestone(const StreakTournamentRaceData& race) {
  const auto claimed = std::ranges::find(race.Milestones, race.LastClaimedMilestoneNum, &Milestone::MilestoneNum);
  // The check for 0 keeps a race without claims from matching a milestone that has the default
  // number 0. A claimed number that is not in the list also gives no rewards.
  if (race.LastClaimedMilestoneNum <= 0 || claimed == race.Milestones.end()) return {};
  return BuildRewardsForMilestone(*claimed);
}

bool Builder::ComputeIsLastStep(const Milestone& milestone, const StreakTournamentRaceData& race) {
  const auto isLater = [&](const Milestone& other) { return other.MilestoneNum > milestone.MilestoneNum; };
  // none_of is true for an empty list, so that case is excluded first: without milestones there is
  // no last step. Otherwise the highest number counts, whatever the order; of 1, 2 and 3 it is 3.
  return !race.Milestones.empty() && std::ranges::none_of(race.Milestones, isLater);
}

}  // namespace server
