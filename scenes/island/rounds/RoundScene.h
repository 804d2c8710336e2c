#pragma once

namespace engine {
class Material;
class Scene;
class Templates;
}  // namespace engine
namespace game {
class VortelMasterCore;
}

namespace scenes {

// Tower, ball, camera and light of the second mode. Reset creates the rings of the tower, Play begins a round.
game::VortelMasterCore& AddRun(engine::Scene& scene);
void AddRunTemplates(engine::Templates& list);
engine::Material& TowerBallMaterial();  // the material of the mode's ball

}  // namespace scenes
