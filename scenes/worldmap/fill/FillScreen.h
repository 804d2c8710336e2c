#pragma once

namespace engine {
class Scene;
}
namespace game {
class WorldV3CountryFillScreen;
}

namespace scenes {

// Shown after a level if the player fills countries. Inactive until its Show.
game::WorldV3CountryFillScreen& AddFillScreen(engine::Scene& scene, bool hasGifts);

}  // namespace scenes
