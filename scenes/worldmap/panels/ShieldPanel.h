#pragma once
#include "game/Game.h"

namespace game {
class WorldV3MapController;
class WorldV3ShieldCollectionPanelView;
}  // namespace game

namespace scenes {

// The player's shields on the left of the map, and when the next one comes. A tap opens what rivals did.
game::WorldV3ShieldCollectionPanelView& AddShieldPanel(engine::Rect& area, game::WorldV3MapController& map);

}  // namespace scenes
