#pragma once
#include "engine/ui/Rect.h"

namespace scenes {

// Adds the hearts, which are shown below the settings button in levels with several lives, and the effect that covers
// the canvas when a life is lost. The combo's praise and the best score make room for a long row of hearts.
void AddLives(engine::Rect& canvas, engine::Rect& screen, engine::Rect& belowSettings, engine::Rect& praise,
              engine::Rect& best);
// Adds the offer of an extra life, and the countdown before the ball continues with this life.
void AddExtraLife(engine::Rect& screen, engine::Rect& belowSettings);

}  // namespace scenes
