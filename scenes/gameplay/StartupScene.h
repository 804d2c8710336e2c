#pragma once

namespace engine {
class Scenes;
}

namespace scenes {

void AddStartup(engine::Scenes& list);

}  // namespace scenes
