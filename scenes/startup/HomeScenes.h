#pragma once
#include "base/Maths.h"

namespace engine {
class Brush;
class Scenes;
}  // namespace engine

namespace scenes {

void AddHomeScenes(engine::Scenes& list);              // the home screen and the bar below it
void PaintSky(engine::Brush& brush, base::Vec2 size);  // behind both, and behind the loading screen

}  // namespace scenes
