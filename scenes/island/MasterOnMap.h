#pragma once

namespace engine {
class Rect;
class Scene;
}  // namespace engine

namespace scenes {

// Parts of the second mode on the home screen. Both functions add nothing if the configuration disables the mode.
void AddMasterOnMap(engine::Scene& scene);       // the mode's introduction, and the popup of its symbol event
void AddEventButtonOnMap(engine::Rect& column);  // the event's button; visible from the level that unlocks the mode

}  // namespace scenes
