#pragma once

namespace engine {
class GameObject;
class Particles;
class Scenes;
class Templates;
}  // namespace engine

namespace scenes {

void AddGameplay(engine::Scenes& list, engine::Templates& templates);  // "MainScene" and what it is made of

// Small things in the air, which show how fast the ball falls. They stay where they are while the camera passes.
engine::Particles& AddDrift(engine::GameObject& camera, const char* name, const char* picture, float size);

}  // namespace scenes
