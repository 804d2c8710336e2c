#pragma once
#include "game/common/Game.h"

namespace scenes {

// The boosters in the gameplay scene. Add the managers first, and their HUD once that of the run exists.
void AddBoosterManagers(engine::GameObject& managers);
void AddBoosterHud(engine::GameObject& managers, engine::Rect& screen);

}  // namespace scenes
