#pragma once

namespace engine {
class GameObject;
class Rect;
}  // namespace engine
namespace game {
class SagaMapView;
class SceneLoader;
}  // namespace game

namespace scenes {

inline constexpr float playButtonTop = 452;  // in canvas units, above the lower edge of Canvas::SafeArea

// Adds the top of a home screen, which is the map or a country: profile, balances, settings and events.
void AddHomeTop(engine::Rect& screen);

// Adds everything that lies over the map: the top, PLAY, the ways back to the player's level, the race, the chests and
// the names of the lands.
void AddMapButtons(engine::GameObject& map, game::SagaMapView& view, game::SceneLoader& flow);

}  // namespace scenes
