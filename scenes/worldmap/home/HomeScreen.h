#pragma once

namespace engine {
class GameObject;
}
namespace game {
class WorldV3HomeView;
}

namespace scenes {

// The home screen of players who fill countries, in place of the saga map. Asleep until the WorldV3HomeController shows
// it.
game::WorldV3HomeView& AddHomeScreen(engine::GameObject& worldMap);

}  // namespace scenes
