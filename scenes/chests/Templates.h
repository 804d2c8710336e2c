#pragma once
#include "game/Game.h"

namespace engine {
class Templates;
}

namespace scenes {

void AddChestPopup(engine::Templates& templates);  // opens a chest of the map
void AddChestsOnMap(engine::GameObject& home, engine::Rect& screen, engine::Button& play);

}  // namespace scenes
