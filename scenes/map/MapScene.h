#pragma once

namespace engine {
class Scenes;
}

namespace scenes {

void AddMapScene(engine::Scenes& list);  // "SagaMap", the home of the game

}  // namespace scenes
