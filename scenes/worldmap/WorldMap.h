#pragma once

namespace engine {
class Scene;
}
namespace game {
class SceneLoader;
}

namespace scenes {

// The world map in the home scene: its rules, which are always awake, and what the player sees of it in place of the
// saga map.
void AddWorldMap(engine::Scene& scene, game::SceneLoader& flow);

}  // namespace scenes
