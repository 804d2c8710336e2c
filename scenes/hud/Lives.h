#pragma once
#include "engine/ui/Rect.h"

namespace scenes {

// The hearts of levels with several lives lie below the settings; what a lost one does to the screen, on the canvas.
// The praise for a combo and the best score make room for a long row of them.
void AddLives(engine::Rect& canvas, engine::Rect& screen, engine::Rect& belowSettings, engine::Rect& praise,
              engine::Rect& best);
// The offer of an extra life, and the countdown when it is used.
void AddExtraLife(engine::Rect& screen, engine::Rect& belowSettings);

}  // namespace scenes
