#pragma once
#include "game/Game.h"

namespace game {

// The distance of an edge from the same edge of the part of the parent that the area follows.
void SetLeft(Rect& area, float distance);
void SetRight(Rect& area, float distance);
void SetTop(Rect& area, float distance);
void SetBottom(Rect& area, float distance);

}  // namespace game
