#pragma once
#include "game/common/Game.h"

namespace scenes {

// The letters and keys of a level: places them in the tower, and shows the collected ones in the HUD.
void AddCollections(engine::Scene& scene, engine::GameObject& hud);

}  // namespace scenes
