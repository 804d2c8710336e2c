#pragma once
#include "base/Maths.h"

namespace engine {
class Brush;
}

namespace scenes {

// A bank of clouds that fills the area and extends beyond its sides.
void PaintCloud(engine::Brush& brush, base::Vec2 size);

}  // namespace scenes
