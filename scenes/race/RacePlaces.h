#pragma once

namespace engine {
class GameObject;
class Rect;
class Scene;
}  // namespace engine
namespace game {
class SagaMapView;
}

// The parts of races on the map and in levels.
namespace scenes {

// The bar at the left edge of the map, and a button that offers a race. `managers` must stay active without the map.
void AddRaceOnMap(engine::GameObject& managers, engine::Rect& screen, game::SagaMapView& view);

// The bar in the HUD, the offer before a level, and the results.
void AddRaceInLevels(engine::Scene& scene, engine::GameObject& hud);

}  // namespace scenes
