#pragma once

namespace engine {
class Scenes;
}

namespace scenes {

void AddMapScene(engine::Scenes& list);  // "SagaMap", the game's home screen

}  // namespace scenes
