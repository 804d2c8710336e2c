#pragma once
#include "game/common/Game.h"

namespace engine {
class Templates;
}

namespace scenes {

void AddChestPopup(engine::Templates& templates);  // the popup in which a chest of the map opens
void AddChestsOnMap(engine::GameObject& home, engine::Rect& screen, engine::Button& play);

}  // namespace scenes
