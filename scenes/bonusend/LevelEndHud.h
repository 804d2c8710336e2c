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

// Adds the effects at the end of a level to a HUD whose score is in the middle of its area.
void AddLevelEndHud(engine::Rect& screen, engine::Rect& score, game::Ref<game::GameplayProgressBar> progress,
                    game::Ref<game::colorSchemen> colours);

}  // namespace scenes
