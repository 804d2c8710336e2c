#pragma once
#include "game/Game.h"

namespace engine {
class Templates;
}
namespace game {
class mc;
}

namespace scenes {

void AddSkinShop(engine::Scene& scene, engine::GameObject& hud, game::mc& ball);  // opens above the level
void AddSkinShopPopup(engine::Templates& templates);

}  // namespace scenes
