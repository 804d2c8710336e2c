#pragma once

namespace engine {
class Scene;
}
namespace game {
class WorldV3CountryFillScreen;
}

namespace scenes {

// What follows a level when the player fills countries. Asleep until its Show.
game::WorldV3CountryFillScreen& AddFillScreen(engine::Scene& scene, bool hasGifts);

}  // namespace scenes
