#pragma once

namespace engine {
class Rect;
class Scene;
}  // namespace engine

namespace scenes {

// The second mode's parts on the home screen, if the mode exists: its introduction, and the popup of its event.
void AddMasterOnMap(engine::Scene& scene);
void AddEventButtonOnMap(engine::Rect& column);  // visible once the player has reached the mode

}  // namespace scenes
