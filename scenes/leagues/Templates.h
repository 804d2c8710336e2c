#pragma once
#include "game/Game.h"

namespace engine {
class Templates;
}

namespace scenes {

void AddLeagues(engine::GameObject& managers);       // the player's climb in the league after a win
void AddLeaguePopups(engine::Templates& templates);  // the page with all leagues, and the rewards of a promotion

}  // namespace scenes
