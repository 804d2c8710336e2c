#pragma once
#include "game/common/Game.h"

namespace game {

// Move one edge of the area; the opposite edge stays. `distance` counts inwards from the same edge of the anchors.
void SetLeft(Rect& area, float distance);
void SetRight(Rect& area, float distance);
void SetTop(Rect& area, float distance);
void SetBottom(Rect& area, float distance);

}  // namespace game
