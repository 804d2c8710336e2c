#pragma once

namespace engine {
class GameObject;
}
namespace game {
class WorldV3HomeView;
}

namespace scenes {

// The home screen in the part of the game in which the player fills countries. Replaces the saga map. Inactive until
// the WorldV3HomeController shows it.
game::WorldV3HomeView& AddHomeScreen(engine::GameObject& worldMap);

}  // namespace scenes
