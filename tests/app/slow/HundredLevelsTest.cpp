// A person with ordinary reactions plays the whole journey, with the bonus and boss levels on the way.
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <map>

#include "app/DrivenGame.h"
#include "app/Program.h"
#include "app/RandomPlayer.h"
#include "app/Seen.h"
#include "base/Log.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "game/flow/FSMManager.h"
#include "game/levels/LevelManager.h"

namespace {
using game::GamePhase;

constexpr int levels = 100, longest = 10;  // tries of one level

// What went wrong, or nothing.
std::string PlayTheJourney(app::DrivenGame& game) {
  std::map<std::string, int> fails;  // by type and level
  std::map<game::LevelType, int> wins;
  GamePhase last = GamePhase::END;
  int idle = 0;
  for (int level = 0; level < levels;) {
    game.RunFrames(0.25);
    level = engine::Preferences::GetInt("currentMaxLevel");
    const auto phases = game::FSMManager::Instance();
    const GamePhase phase = phases ? phases->CurrentPhase : GamePhase::END;
    if (phase != last && (phase == GamePhase::SUCCESS || phase == GamePhase::FAILURE)) {
      const game::LevelType type = game::LevelManager::CurrentType();
      const std::string name = base::NameOf(type) + " " + std::to_string(level);
      if (phase == GamePhase::SUCCESS) ++wins[type];
      if (phase == GamePhase::FAILURE && ++fails[name] >= longest) return name + " cannot be won";
    }
    idle = phase == last ? idle + 1 : 0;
    last = phase;
    if (idle > 4 * 180) return "nothing goes on in level " + std::to_string(level) + ":\n" + app::DescribeInterface();
    if (phase == GamePhase::GAME || phase == GamePhase::BONUSEND) {
      app::TapOneOf(game, {"No thanks", "Open chest"});  // the room with the chests comes before the win is shown
      continue;
    }
    if (!app::TapOneOf(game, {"Play bonus"}) && !app::TapWhatLeadsOn(game) && phase == GamePhase::MAIN_MENU) {
      game.Tap({0.5f, 0.45f});
    }
  }
  const bool complete = wins[game::LevelType::BOSS] >= 8 && wins[game::LevelType::ASRM] >= 8;
  return complete ? "" : "bonus and boss levels were left out";
}

TEST(AHundredLevels, CanBeWonInTheirOrder) {
  const std::string folder = testing::TempDir() + "journey";
  std::filesystem::remove_all(folder);
  const pid_t child = fork();  // the game draws, and other tests here begin games of their own
  if (child == 0) {
    std::string fault;
    {
      const base::LogCapture quiet;
      engine::Files::SetPlayerFolder(folder);
      app::DrivenGame game(app::StartGame);
      game.RunFrame();
      game.player.emplace(0.2f, 8.0f, 1);
      fault = PlayTheJourney(game);
    }
    std::fputs(fault.c_str(), stderr);
    std::fflush(nullptr);
    _exit(fault.empty() ? 0 : 1);
  }
  int status = 0;
  waitpid(child, &status, 0);
  EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 0);
}

}  // namespace
