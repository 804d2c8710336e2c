#pragma once
#include "engine/ui/Rect.h"

namespace game {

// The position that an area needs for its pivot to lie at this point of the canvas.
base::Vec2 PositionAt(const engine::Rect& area, base::Vec2 canvasPoint);

}  // namespace game
