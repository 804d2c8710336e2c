// Levels adapt to the player: good and poor players must win about equally often.
#include <gtest/gtest.h>

#include <cstdlib>

#include "Journey.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"

namespace {
constexpr int from = 40, levels = 40;

// The percentage of ordinary levels won, or a text with the error.
std::string Play(app::DrivenGame& game) {
  for (const char* key : {"currentLevel", "currentMaxLevel"}) engine::Preferences::Set(key, from);
  int wins = 0, attempts = 0;
  const std::string fault = PlayLevels(game, from + levels, [&](const Attempt& attempt) -> std::string {
    if (!attempt.isSameLevel) return "level " + std::to_string(attempt.level) + " was built again during the attempt";
    if (attempt.type == game::LevelType::NORMAL) {
      ++attempts;
      wins += attempt.isWon;
    }
    return "";
  });
  return fault.empty() ? std::to_string(100.0 * wins / attempts) : fault;
}

// Plays several evenings, because a single one also depends on chance.
std::string PlayOften(const std::string& name, float reactionSeconds, float errorDegrees) {
  constexpr int evenings = 10;
  std::vector<std::unique_ptr<Player>> all;
  for (int seed = 1; seed <= evenings; ++seed) {
    all.push_back(std::make_unique<Player>(name + std::to_string(seed), reactionSeconds, errorDegrees,
                                           [=](app::DrivenGame& game) {
                                             game.seed = seed;
                                             game.player.emplace(reactionSeconds, errorDegrees, seed);
                                             return Play(game);
                                           }));
  }
  double sum = 0;
  std::string faults;
  for (const auto& one : all) {
    const std::string result = one->Result();
    sum += std::atof(result.c_str());
    if (std::atof(result.c_str()) == 0) faults += result;
  }
  return faults.empty() ? std::to_string(sum / evenings) : faults;
}

TEST(TwoPlayers, GoodAndPoorWinEquallyOften) {
  // With unchanged levels they win 76 and 27 percent.
  const std::string good = PlayOften("good", 0.15f, 4), poor = PlayOften("poor", 0.5f, 25);
  ASSERT_GT(std::atof(good.c_str()), 0) << good;
  ASSERT_GT(std::atof(poor.c_str()), 0) << poor;
  EXPECT_NEAR(std::atof(good.c_str()), std::atof(poor.c_str()), 10);
  std::printf("%s and %s percent\n", good.c_str(), poor.c_str());
}

}  // namespace
