/*
 * Reads the prizes from a table and lets the boss and bonus prizes grow with the highest level
 * stored in the preferences. Both go through Grown, which computes the amount anew at each call;
 * the other prizes come straight from the table.
 */
#include "game/levels/Prizes.h"

#include <algorithm>
#include <cmath>

#include "base/Record.h"
#include "engine/platform/Preferences.h"
#include "game/common/Game.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/Table.h"

namespace game {

namespace {
struct RewardsTable {
  // After each `everyLevels` levels of the path, prizes are larger by `share` of their first amount, up to `most` times
  // that amount.
  struct Growth {
    int everyLevels = 50;
    float share = 0, most = 1;
    static const base::Record& Fields();
  } growth;
  int winPrize = 50, bossPrize = 0, bonusPrize = 0, midasRing = 0, advertBreak = 5;
  static const base::Record& Fields();
};
RECORD_FIELDS(RewardsTable::Growth, everyLevels, share, most)
RECORD_FIELDS(RewardsTable, growth, winPrize, bossPrize, bonusPrize, midasRing, advertBreak)

const RewardsTable& Rewards() {
  // The static reference is bound at the first call, so the table is asked for only once.
  static const RewardsTable& table = ReadTable<RewardsTable>("tables/rewards.json");
  return table;
}
}  // namespace

int Prizes::Grown(int coins) {
  constexpr float step = 5;
  const RewardsTable::Growth& growth = Rewards().growth;
  const int level = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL);
  // Only full blocks of levels count: with `everyLevels` 50, level 120 gives 2 steps. The lower
  // bounds prevent negative steps and a division by zero.
  const int steps = std::max(level, 0) / std::max(growth.everyLevels, 1);
  const float factor = std::min(1 + growth.share * static_cast<float>(steps), growth.most);
  // Rounds to the nearest 5: 33 coins at factor 1.2 are 39.6, which becomes 40. Rounding can also
  // go down, as from 52 to 50 at factor 1; then the maximum returns the 52.
  return std::max(coins, static_cast<int>(step * std::round(static_cast<float>(coins) * factor / step)));
}
int Prizes::Win() { return Rewards().winPrize; }
int Prizes::Boss() { return Grown(Rewards().bossPrize); }
int Prizes::Bonus() { return Grown(Rewards().bonusPrize); }
int Prizes::MidasRing() { return Rewards().midasRing; }
int Prizes::AdvertBreak() { return Rewards().advertBreak; }

}  // namespace game
