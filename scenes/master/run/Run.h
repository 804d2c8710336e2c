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

// Tower, ball, camera and light of the second mode. It stands still until somebody calls Reset and Play.
game::VortelMasterCore& AddRun(engine::Scene& scene);
void AddRunTemplates(engine::Templates& list);
engine::Material& TowerBallMaterial();  // what its ball wears

}  // namespace scenes
