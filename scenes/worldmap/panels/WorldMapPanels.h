#pragma once

namespace engine {
class Rect;
}
namespace game {
class WorldV3MapController;
}

namespace scenes {

// The panels over the world map: coins to claim, upgrades, attacks. `area` is the whole safe area, and is active while
// the map is open.
void AddWorldMapPanels(engine::Rect& area, game::WorldV3MapController& map);

}  // namespace scenes
