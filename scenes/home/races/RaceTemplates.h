#pragma once
#include "game/common/Game.h"

namespace game {
class RaceHost;
class SagaMapView;
class ScenePopupBindings;
}  // namespace game

namespace scenes {

// The bar at the left edge of the map, and a button that offers a race. `managers` must stay active while the map is
// hidden.
void AddRaceOnMap(engine::GameObject& managers, engine::Rect& screen, game::SagaMapView& view);

// The bar in the HUD, the offer before a level, and the results.
void AddRaceInLevels(engine::Scene& scene, engine::GameObject& hud);

// Connect the race of a scene with its popups.
void BindRaceOffer(game::ScenePopupBindings& popups, game::RaceHost& race);
void BindRaceResults(game::ScenePopupBindings& popups, game::RaceHost& race);

}  // namespace scenes
