#pragma once

namespace engine {
class GameObject;
class Rect;
class Scene;
}  // namespace engine

namespace scenes {

// What the home screen has of the second mode, when there is one: the popup that introduces it, and that of its event.
void AddMasterOnMap(engine::Scene& scene);
// Seen as soon as the player has reached the mode: below another button, or in its place while that one is not there.
void AddEventButtonOnMap(engine::Rect& screen, engine::GameObject& other);

}  // namespace scenes
