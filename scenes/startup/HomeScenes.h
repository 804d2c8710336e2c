#pragma once

namespace engine {
class GameObject;
class Scenes;
}  // namespace engine
namespace game {
class SceneLoader;
}

namespace scenes {

void AddHomeScenes(engine::Scenes& list);                           // the home screen and the bar below it
void AddHome(engine::GameObject& object, game::SceneLoader& flow);  // the screen itself

}  // namespace scenes
