#pragma once
#include "game/common/Game.h"

namespace engine {
class Templates;
}

namespace scenes {

// The letters and keys of a level: places them in the tower, and shows the collected ones in the HUD.
void AddCollections(engine::Scene& scene, engine::GameObject& hud);
void AddChestRoomPopup(engine::Templates& templates);

// The season's word hunt.
void AddHuntPopups(engine::Templates& templates);
void AddHuntButton(engine::Rect& column);  // visible while the season has words to find

}  // namespace scenes
