// Levels follow the player: who plays well and who does not win about as often.
#include <gtest/gtest.h>

#include "Journey.h"
#include "engine/platform/Preferences.h"
#include "game/config/Config.h"
#include "game/config/LevelConfigs.h"

namespace {
constexpr int from = 40, levels = 40;

// The share of ordinary levels won, in percent, or what went wrong.
std::string Play(app::DrivenGame& game) {
  engine::Preferences::Set("currentMaxLevel", from);
  int wins = 0, attempts = 0;
  const std::string fault = PlayLevels(game, from + levels, [&](const Attempt& attempt) -> std::string {
    if (!attempt.isSameLevel) return "level " + std::to_string(attempt.level) + " changed while it was played";
    if (attempt.type == game::LevelType::NORMAL) {
      ++attempts;
      wins += attempt.isWon;
    }
    return "";
  });
  return fault.empty() ? std::to_string(100.0 * wins / attempts) : fault;
}

std::string PlayUnadapted(app::DrivenGame& game) {
  game.RunFrames(5);  // the tuning is there
  const game::ConfigOverride off(game::VTL_DynamicDifficultyConfig{});
  return Play(game);
}

TEST(TwoPlayers, WinAboutAsOften) {
  Player good("good", 0.15f, 4, Play), poor("poor", 0.3f, 12, Play);
  Player goodAlone("goodAlone", 0.15f, 4, PlayUnadapted), poorAlone("poorAlone", 0.3f, 12, PlayUnadapted);
  const std::string goodWins = good.Result(), poorWins = poor.Result();
  std::printf("%s and %s; unadapted %s and %s\n", goodWins.c_str(), poorWins.c_str(), goodAlone.Result().c_str(),
              poorAlone.Result().c_str());
  ASSERT_GT(std::atof(goodWins.c_str()), 0) << goodWins;
  ASSERT_GT(std::atof(poorWins.c_str()), 0) << poorWins;
  EXPECT_NEAR(std::atof(goodWins.c_str()), std::atof(poorWins.c_str()), 10);
}

}  // namespace
