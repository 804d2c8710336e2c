#pragma once

namespace engine {
class Rect;
}
namespace game {
class WorldV3MapController;
}

namespace scenes {

// What lies over the map of the world: coins to claim, upgrades, attacks. `area` is the whole safe screen, and is there
// while the map is open.
void AddWorldMapPanels(engine::Rect& area, game::WorldV3MapController& map);

}  // namespace scenes
