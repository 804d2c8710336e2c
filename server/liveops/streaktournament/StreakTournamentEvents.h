#pragma once
#include <memory>

#include "sdk/analytics/Properties.h"
#include "server/liveops/streaktournament/StreakTournamentData.h"

namespace server {

// The analytics events "qb_streak_tournament_step_reached", a milestone can be claimed, and
// "qb_streak_tournament_ended", the player's race has finished.
class StreakTournamentEvents {
 public:
  struct Moment {
    std::shared_ptr<const StreakTournamentData> data = {};  // has a race
    std::string featureInstanceId = {}, localUserId = {};   // may be empty
    std::optional<base::Date> syncedAt = {};                // when the server told the timing of the cycle
    base::Date now = {};
  };
  static sdk::Properties StepReached(const Moment& moment, const StreakTournamentMilestone& milestone);
  static sdk::Properties Ended(const Moment& moment);
};

}  // namespace server
