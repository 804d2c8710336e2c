#pragma once

namespace engine {
class Rect;
class Scene;
}  // namespace engine

namespace scenes {

// What the home screen has of the second mode, when there is one: the popup that introduces it, and that of its event.
void AddMasterOnMap(engine::Scene& scene);
void AddEventButtonOnMap(engine::Rect& column);  // seen as soon as the player has reached the mode

}  // namespace scenes
