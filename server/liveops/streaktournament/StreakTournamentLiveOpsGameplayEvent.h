#pragma once
#include <memory>

#include "sdk/analytics/Properties.h"
#include "server/liveops/streaktournament/StreakTournamentData.h"

namespace server {

class IStreakTournamentLiveOpsGameplayEvent {
 public:
  virtual ~IStreakTournamentLiveOpsGameplayEvent() = default;
  virtual std::string EventName() const = 0;
};
// An analytics event: a milestone can be claimed.
class IStreakTournamentStepReachedEvent : public virtual IStreakTournamentLiveOpsGameplayEvent {
 public:
  static constexpr const char* DefaultName = "qb_streak_tournament_step_reached";
  virtual sdk::Properties ToLiveOpsStepReachedParameters() const = 0;
};
// An analytics event: the player's race has finished.
class IStreakTournamentEndedEvent : public virtual IStreakTournamentLiveOpsGameplayEvent {
 public:
  static constexpr const char* DefaultName = "qb_streak_tournament_ended";
  virtual sdk::Properties ToLiveOpsEndedParameters() const = 0;
};

// The values of both events.
struct StreakTournamentLiveOpsGameplayEvent : IStreakTournamentStepReachedEvent, IStreakTournamentEndedEvent {
  std::string Event, Name, TrackId;
  int CurrentStep = 0;
  std::vector<sdk::Properties> Rewards;
  std::string FeatureInstanceId;
  int TokenBalance = 0, Multiplier = 1, StreakLength = 0, LeaderboardPosition = 0, DurationRemaining = 0;
  std::string LiveOpsStartDatetime, LiveOpsEndDatetime, TracksJson;
  bool IsLastStep = false;  // not part of the event for the end

  std::string EventName() const override { return Event; }
  sdk::Properties ToLiveOpsStepReachedParameters() const override;
  sdk::Properties ToLiveOpsEndedParameters() const override;
};

class StreakTournamentLiveOpsGameplayPayloadBuilder {
 public:
  struct Moment {
    std::shared_ptr<const StreakTournamentData> data = {};  // may be null or have no race
    std::string featureInstanceId = {}, localUserId = {};   // may be empty
    std::optional<base::Date> syncAnchorUtc = {};           // when the server sent the cycle's `Timing`
    double secondsUntilCycleEnd = 0;
  };
  static std::shared_ptr<const IStreakTournamentStepReachedEvent> CreateStepReachedEvent(
      const Moment& moment, const StreakTournamentMilestone& milestone);
  static std::shared_ptr<const IStreakTournamentEndedEvent> CreateEndedEvent(const Moment& moment);

  static std::vector<sdk::Properties> BuildRewardsForMilestone(const StreakTournamentMilestone& milestone);
  static std::vector<sdk::Properties> BuildRewardsForLastClaimedMilestone(const StreakTournamentRaceData& race);
  static bool ComputeIsLastStep(const StreakTournamentMilestone& milestone, const StreakTournamentRaceData& race);
};

}  // namespace server
