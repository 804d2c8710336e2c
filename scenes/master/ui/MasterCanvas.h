#pragma once

namespace engine {
class Scene;
class Templates;
}  // namespace engine

namespace scenes {

// The interface of the second mode: its panels, from the lowest to the top what covers them, effects and lessons, and
// everybody who acts on commands for them.
void AddMasterCanvas(engine::Scene& scene);
void AddMasterCanvasTemplates(engine::Templates& templates);

}  // namespace scenes
