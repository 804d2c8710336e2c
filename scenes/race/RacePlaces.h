#pragma once

namespace engine {
class GameObject;
class Rect;
class Scene;
}  // namespace engine
namespace game {
class SagaMapView;
}

// Where the player meets a race.
namespace scenes {

// The bar at the left edge of the map, and a button that offers a race. `managers` stay awake without the map.
void AddRaceOnMap(engine::GameObject& managers, engine::Rect& screen, game::SagaMapView& view);

// The bar in the HUD, the offer before a level, and the results.
void AddRaceInLevels(engine::Scene& scene, engine::GameObject& hud);

}  // namespace scenes
