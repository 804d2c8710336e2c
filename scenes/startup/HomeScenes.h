#pragma once

namespace engine {
class Scenes;
}

namespace scenes {

void AddHomeScenes(engine::Scenes& list);  // the home screen and the bar below it

}  // namespace scenes
