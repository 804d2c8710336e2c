#pragma once

namespace engine {
class Scene;
}
namespace game {
class SceneLoader;
}

namespace scenes {

// The world map in the home scene: its rules, which are always active, and the screens that replace the saga map.
void AddWorldMap(engine::Scene& scene, game::SceneLoader& flow);

}  // namespace scenes
