/*
 * Reads the numbers of the profile from where they are kept: preferences, counters, the league
 * ladder and the skin database. Nothing is cached here, so a call gives the present value.
 */
#include "game/accounts/profilescreen/PlayerProfileStats.h"

#include <algorithm>

#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/parts/namesandphotos/PlayerProfileCounters.h"
#include "game/run/ballskins/SkinDatabase.h"

namespace game {

bool PlayerProfileStats::Enabled() { return Config<VTL_PlayerProfileStats>().enabled; }

int PlayerProfileStats::LeagueIndex() { return Preferences::GetInt(LeaguesManager::CurrentLeagueKey); }
const League& PlayerProfileStats::CurrentLeague() {
  const std::vector<League>& leagues = LeagueLadder::Get().leagues;
  // A stored index outside the ladder is moved to its nearest end: with 5 leagues, 7 gives index
  // 4, and -1 gives index 0. The ladder needs at least one league.
  return leagues[static_cast<std::size_t>(std::clamp(LeagueIndex(), 0, static_cast<int>(leagues.size()) - 1))];
}

std::int64_t PlayerProfileStats::HighestScore() { return PlayerPrefsLong::Get(PlayerPrefsKeys::VORTEL_BEST_SCORE); }
std::int64_t PlayerProfileStats::TotalScore() { return PlayerProfileCounters::TotalScore(); }
int PlayerProfileStats::FirstTryWins() { return PlayerProfileCounters::FirstTryWins(); }

int PlayerProfileStats::SkinsUnlocked() {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  // Counts the skins whose isUnlocked is true. Without a database both skin numbers are 0.
  return skins ? static_cast<int>(std::ranges::count(skins->Skins(), true, &SkinData::isUnlocked)) : 0;
}
int PlayerProfileStats::SkinsTotal() {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  return skins ? static_cast<int>(skins->Skins().size()) : 0;
}

}  // namespace game
