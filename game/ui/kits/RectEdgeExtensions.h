#pragma once
#include "game/Game.h"

namespace game {

// Set the distance from an edge of the area to the same edge of its anchors in the parent.
void SetLeft(Rect& area, float distance);
void SetRight(Rect& area, float distance);
void SetTop(Rect& area, float distance);
void SetBottom(Rect& area, float distance);

}  // namespace game
