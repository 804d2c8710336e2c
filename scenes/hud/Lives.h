#pragma once
#include "engine/ui/Rect.h"

namespace scenes {

// The hearts of levels with several lives; what a lost one does to the screen lies on the whole canvas.
void AddLives(engine::Rect& canvas, engine::Rect& screen);
// The offer of an extra life, and the countdown when it is used.
void AddExtraLife(engine::Rect& screen);

}  // namespace scenes
