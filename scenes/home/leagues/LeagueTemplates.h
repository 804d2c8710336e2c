#pragma once
#include "game/common/Game.h"

namespace engine {
class Templates;
}

namespace scenes {

// Adds the managers of the leaderboard, of promotions, and of the page with all leagues.
void AddLeagues(engine::GameObject& managers);
void AddLeaguePopups(engine::Templates& templates);  // the popups that these managers open

}  // namespace scenes
