#pragma once

namespace engine {
class Scene;
class Templates;
}  // namespace engine

namespace scenes {

// Adds the interface of the second mode, from back to front: signs above the buildings, panels, flying rewards, the
// cover that hides a change of panels, and lessons. Also adds the sounds, and the handlers of commands.
void AddMasterCanvas(engine::Scene& scene);
void AddMasterCanvasTemplates(engine::Templates& templates);

}  // namespace scenes
