#pragma once

namespace engine {
class Scenes;
class Templates;
}  // namespace engine

namespace scenes {

void AddGameplay(engine::Scenes& list, engine::Templates& templates);  // "MainScene" and what it is made of

}  // namespace scenes
