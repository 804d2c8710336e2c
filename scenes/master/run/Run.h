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

// Tower, ball, camera and light of the second mode. Nothing moves until Reset and Play are called.
game::VortelMasterCore& AddRun(engine::Scene& scene);
void AddRunTemplates(engine::Templates& list);
engine::Material& TowerBallMaterial();  // the material of the mode's ball

}  // namespace scenes
