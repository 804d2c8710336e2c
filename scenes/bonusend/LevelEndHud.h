#pragma once
#include "game/Game.h"

namespace engine {
class Rect;
}
namespace game {
class colorSchemen;
class GameplayProgressBar;
}  // namespace game

namespace scenes {

// What lies over the run: the score, and everything that makes the level end a feast.
void AddRunHud(engine::GameObject& canvas, game::Ref<game::colorSchemen> colours);

// For a HUD that has a score of its own. It lies in the middle of its area.
void AddLevelEndHud(engine::Rect& screen, engine::Rect& score, game::Ref<game::GameplayProgressBar> progress,
                    game::Ref<game::colorSchemen> colours);

}  // namespace scenes
