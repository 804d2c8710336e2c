#pragma once
#include "server/liveops/streaktournament/StreakTournamentData.h"

namespace server {

// How the analytics describe a tournament. Data and race may be none.
class StreakTournamentImpressionPayloadBuilder {
 public:
  using Race = const StreakTournamentRaceData*;
  static std::string BuildTracksJson(const StreakTournamentData* data);
  static int ComputeMilestoneCurrentStep(Race race);  // the highest milestone that is reached
  static int ComputeCompletedRewards(Race race);
  static int ComputeTrackLength(Race race);
  static int GetMultiplierValue(Race race, int step);
  static int ResolveLeaderboardPosition(Race race, const std::string& localUserId);  // 0: he is not there
  static std::string FormatLiveOpsDatetimeUtc(base::Date utc);

  struct CycleDatetimes {
    std::string Start, End;
  };
  // The timing counts from the moment at which the server told it.
  static std::optional<CycleDatetimes> TryComputeCycleDatetimes(const std::optional<CycleTiming>& timing,
                                                                std::optional<base::Date> syncAnchorUtc);
  static int ComputeDurationRemainingSeconds(double seconds);
};

}  // namespace server
