#pragma once
#include "game/common/Game.h"

namespace game {
class mc;
}

namespace scenes {

// Lets `hud` open the skin shop over a level. `hud` must have a CasualUIManager, and `ball` a SkinManager.
void AddSkinShop(engine::Scene& scene, engine::GameObject& hud, game::mc& ball);

}  // namespace scenes
