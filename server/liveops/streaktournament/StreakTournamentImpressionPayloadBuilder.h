#pragma once
#include "server/liveops/streaktournament/StreakTournamentData.h"

namespace server {

// Describes a tournament for analytics. `data` and `race` may be null.
class StreakTournamentImpressionPayloadBuilder {
 public:
  using Race = const StreakTournamentRaceData*;
  static std::string BuildTracksJson(const StreakTournamentData* data);
  static int ComputeMilestoneCurrentStep(Race race);  // number of the highest milestone reached, or 0
  static int ComputeCompletedRewards(Race race);
  static int ComputeTrackLength(Race race);
  static int GetMultiplierValue(Race race, int step);
  // 0 if the player is not in the leaderboard.
  static int ResolveLeaderboardPosition(Race race, const std::string& localUserId);
  static std::string FormatLiveOpsDatetimeUtc(base::Date utc);

  struct CycleDatetimes {
    std::string Start, End;
  };
  // Returns the start and the end of a cycle. `syncAnchorUtc`: the moment when the server sent `timing`.
  static std::optional<CycleDatetimes> TryComputeCycleDatetimes(const std::optional<CycleTiming>& timing,
                                                                std::optional<base::Date> syncAnchorUtc);
  static int ComputeDurationRemainingSeconds(double seconds);
};

}  // namespace server
