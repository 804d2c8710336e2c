// Levels follow the player: who plays well and who does not win about as often.
#include <gtest/gtest.h>

#include <cstdlib>

#include "Journey.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"

namespace {
constexpr int from = 40, levels = 40;

// The share of ordinary levels won, in percent, or what went wrong.
std::string Play(app::DrivenGame& game) {
  for (const char* key : {"currentLevel", "currentMaxLevel"}) engine::Preferences::Set(key, from);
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

TEST(TwoPlayers, DISABLED_Try) {
  struct Kind { float reaction, error; } kinds[] = {{0.15f, 4}, {0.5f, 25}};
  for (const Kind& k : kinds) {
    std::vector<std::unique_ptr<Player>> all;
    for (int seed = 1; seed <= 8; ++seed) {
      all.push_back(std::make_unique<Player>(getenv("NAME") + std::to_string(seed), k.reaction, k.error, [=](app::DrivenGame& game) {
        game.seed = seed;
        if (getenv("TUNING")) engine::Files::SetTuningFile(getenv("TUNING"));
        game.player.emplace(k.reaction, k.error, seed);
        return Play(game);
      }));
    }
    double sum = 0;
    for (auto& one : all) { const std::string r = one->Result(); sum += std::atof(r.c_str()); printf("%.4s  ", r.c_str()); }
    printf(" mean %.1f\n", sum / 8);
  }
}

TEST(TwoPlayers, WinAboutAsOften) {
  Player good("good", 0.15f, 4, Play), poor("poor", 0.5f, 25, Play);  // of unchanged levels they win 76 and 27 percent
  const std::string goodWins = good.Result(), poorWins = poor.Result();
  ASSERT_GT(std::atof(goodWins.c_str()), 0) << goodWins;
  ASSERT_GT(std::atof(poorWins.c_str()), 0) << poorWins;
  // By chance alone, so few attempts differ by up to 20 percent.
  EXPECT_NEAR(std::atof(goodWins.c_str()), std::atof(poorWins.c_str()), 25);
}

}  // namespace
