#pragma once

namespace engine {
class Scene;
class Templates;
}  // namespace engine
namespace game {
class GameCamera;
class VortelBase;
}  // namespace game

namespace scenes {

// The island to the right of the tower, and the slingshot below it.
game::VortelBase& AddIsland(engine::Scene& scene, game::GameCamera& camera);
void AddIslandTemplates(engine::Templates& list);

}  // namespace scenes
