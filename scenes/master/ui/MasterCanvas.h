#pragma once

namespace engine {
class Scene;
class Templates;
}  // namespace engine

namespace scenes {

// The interface of the second mode: panels from the lowest to the top, with the cover, effects and lessons above them,
// and the handlers of their commands.
void AddMasterCanvas(engine::Scene& scene);
void AddMasterCanvasTemplates(engine::Templates& templates);

}  // namespace scenes
