#pragma once

namespace engine {
class GameObject;
class Particles;
class Scenes;
class Templates;
}  // namespace engine

namespace scenes {

void AddGameplay(engine::Scenes& list, engine::Templates& templates);  // "MainScene" and its templates

// Small particles in the air, which show how fast the ball falls. They do not move with the camera.
engine::Particles& AddDrift(engine::GameObject& camera, const char* name, const char* picture, float size);

}  // namespace scenes
