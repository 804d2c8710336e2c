#pragma once
#include "game/common/Game.h"

namespace scenes {

// Adds the managers of the leaderboard, of promotions, and of the page with all leagues.
void AddLeagues(engine::GameObject& managers);

}  // namespace scenes
