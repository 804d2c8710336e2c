#pragma once
#include "game/Game.h"

namespace engine {
class Templates;
}
namespace game {
class RaceHost;
class RaceModeManager;
class ScenePopupBindings;
}  // namespace game

namespace scenes {

void AddRacePopups(engine::Templates& templates);  // the offer of a race, and both results

// For scenes with races.
void BindRaceOffer(game::ScenePopupBindings& popups, game::RaceHost& race);
void BindRaceResults(game::ScenePopupBindings& popups, game::RaceModeManager& race);

}  // namespace scenes
