#pragma once
#include "game/common/Game.h"

namespace scenes {

void AddHuntButton(engine::Rect& column);  // opens the word hunt; visible while the season has words to find

}  // namespace scenes
