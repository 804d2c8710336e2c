#pragma once
#include "game/common/Game.h"

namespace engine {
class Templates;
}
namespace game {
class GameplayProgressBar;
class colorSchemen;
}  // namespace game

namespace scenes {

// "Bonus end", "Bonus end race" and "Bonus end without multipliers", the parts below the finish; and "Celebration", the
// confetti when the ball reaches the finish or a reward.
void AddBonusEndTemplates(engine::Templates& list);

// Adds the managers of the steps after a run: the offer to revive, the win panel, the leaderboard, and the offers of
// bonus and boss levels.
void AddLevelEnd(engine::GameObject& managers);

// Adds the effects at the end of a level to the HUD. `score`: the area with the score in its middle.
void AddLevelEndHud(engine::Rect& screen, engine::Rect& score, game::Ref<game::GameplayProgressBar> progress,
                    game::Ref<game::colorSchemen> colours);

}  // namespace scenes
