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
  const bool complete = wins[LevelType::BOSS] >= 8 && wins[LevelType::ASRM] >= 8;
  return fault.empty() && !complete ? "the game offered fewer than 8 boss levels or 8 bonus levels" : fault;
}

TEST(AHundredLevels, CanBeWonInTheirOrder) { EXPECT_EQ(Player("journey", 0.2f, 8, PlayTheJourney).Result(), ""); }

}  // namespace
