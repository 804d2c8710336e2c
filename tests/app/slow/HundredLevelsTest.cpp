// A player with ordinary reactions plays the whole journey, including bonus and boss levels.
#include <gtest/gtest.h>

#include <map>

#include "Journey.h"

namespace {
using game::LevelType;

constexpr int levels = 100, longest = 10;  // tries of one level

std::string PlayTheJourney(app::DrivenGame& game) {
  std::map<std::string, int> fails;  // by type and level
  std::map<LevelType, int> wins;
  const std::string fault = PlayLevels(game, levels, [&](const Attempt& attempt) -> std::string {
    if (attempt.isWon) ++wins[attempt.type];
    const std::string name = base::NameOf(attempt.type) + " " + std::to_string(attempt.level);
    return !attempt.isWon && ++fails[name] >= longest ? name + " cannot be won" : "";
  });
  // Nine of each are due. Some offers come so late, after other screens, that the next level is due already.
  constexpr int least = 6;
  const int boss = wins[LevelType::BOSS], bonus = wins[LevelType::ASRM];
  if (!fault.empty() || (boss >= least && bonus >= least)) return fault;
  return "the player has won only " + std::to_string(boss) + " boss levels and " + std::to_string(bonus) +
         " bonus levels";
}

TEST(AHundredLevels, CanBeWonInTheirOrder) { EXPECT_EQ(Player("journey", 0.2f, 8, PlayTheJourney).Result(), ""); }

}  // namespace
