#pragma once
#include "base/Maths.h"

namespace engine {
class Brush;
class GameObject;
class Scenes;
}  // namespace engine
namespace game {
class SceneLoader;
}

namespace scenes {

void AddHomeScenes(engine::Scenes& list);                           // the home screen
void AddHome(engine::GameObject& object, game::SceneLoader& flow);  // the screen itself
void PaintSky(engine::Brush& brush, base::Vec2 size);               // behind both, and behind the loading screen

}  // namespace scenes
