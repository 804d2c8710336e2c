/*
 * Lists the members of the league and leaderboard tuning records for base::Record.
 */
#include "game/common/config/LeagueConfigs.h"

namespace game {

RECORD_FIELDS(KWZLeagueConfig, Enabled, AbbreviateNumbers, MaxNameCharacters, UseProfilePicture, TestProgress,
              UseCTAInfoScreen)
RECORD_FIELDS(WorldLeaderboardConfig, IsEnabled, AppearLevel, StartingRank)

}  // namespace game
