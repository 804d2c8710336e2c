#pragma once
#include "game/common/Game.h"

namespace engine {
class Templates;
}

namespace game {
class mc;
}

namespace scenes {

// Lets `hud` open the skin shop over a level. `ball` must have a SkinManager.
void AddSkinShop(engine::Scene& scene, engine::GameObject& hud, game::mc& ball);

void AddSkinCells(engine::Templates& templates);  // "Skin cell" and "Video skin cell"

}  // namespace scenes
