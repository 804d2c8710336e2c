#pragma once
#include "engine/ui/Rect.h"

namespace scenes {

// Adds the hearts, which are shown below the settings button in levels with several lives, and the effect that covers
// the canvas when a life is lost. The combo's praise and the best score make room for a long row of hearts.
void AddLives(engine::Rect& canvas, engine::Rect& screen, engine::Rect& belowSettings, engine::Rect& praise,
              engine::Rect& best);
// The offer of an extra life, and the countdown when the player uses it.
void AddExtraLife(engine::Rect& screen, engine::Rect& belowSettings);

}  // namespace scenes
