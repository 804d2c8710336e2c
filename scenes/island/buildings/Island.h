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

// Adds the island, to the right of the tower, and the slingshot below the island.
game::VortelBase& AddIsland(engine::Scene& scene, game::GameCamera& camera);
void AddIslandTemplates(engine::Templates& list);

}  // namespace scenes
