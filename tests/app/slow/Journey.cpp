#include "Journey.h"

#include "app/LevelPlayer.h"
#include "app/Program.h"
#include "app/Seen.h"
#include "engine/platform/Preferences.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/tower/DynamicDifficulty.h"
#include "game/run/tower/LevelManager.h"

using game::GamePhase;

std::string PlayLevels(app::DrivenGame& game, int last, const std::function<std::string(const Attempt&)>& ended) {
  constexpr int longestIdle = 4 * 180;
  GamePhase before = GamePhase::END;
  int idle = 0, builds = 0;
  for (int level = engine::Preferences::GetInt("currentMaxLevel"); level < last;) {
    game.RunFrames(0.25);
    level = engine::Preferences::GetInt("currentMaxLevel");
    const auto phases = game::FSMManager::Instance();
    const GamePhase phase = phases ? phases->CurrentPhase : GamePhase::END;
    if (phase != before) {
      if (phase == GamePhase::GAME) builds = game::DynamicDifficulty::Builds();
      if (phase == GamePhase::SUCCESS || phase == GamePhase::FAILURE) {
        const std::string fault = ended({level, game::LevelManager::CurrentType(), phase == GamePhase::SUCCESS,
                                         builds == game::DynamicDifficulty::Builds()});
        if (!fault.empty()) return fault;
      }
    }
    idle = phase == before ? idle + 1 : 0;
    before = phase;
    if (idle > longestIdle) {
      return "the game does not continue in level " + std::to_string(level) + ":\n" + app::DescribeInterface();
    }
    if (phase == GamePhase::GAME || phase == GamePhase::BONUSEND) {
      app::TapOneOf(game, {"No thanks", "Open chest"});  // the room with the chests comes before the win is shown
      continue;
    }
    if (!app::TapOneOf(game, {"Play bonus"}) && !app::TapWhatLeadsOn(game) && phase == GamePhase::MAIN_MENU) {
      game.Tap({0.5f, 0.45f});
    }
  }
  return "";
}

Player::Player(const std::string& name, float reactionSeconds, float errorDegrees,
               const std::function<std::string(app::DrivenGame&)>& play)
    : OwnProcess(NewFolder(name), [&] {
        app::DrivenGame game(app::StartGame);
        game.player.emplace(reactionSeconds, errorDegrees, 1);
        return play(game);
      }) {}
