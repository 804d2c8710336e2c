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

inline constexpr float playButtonTop = 452;  // above the lower edge of the screen, in canvas units

// The top of both home screens: profile, balances, settings and events.
void AddHomeTop(engine::Rect& screen);

// The buttons over the map: PLAY, and the ways back to the player's level.
void AddMapButtons(engine::GameObject& map, game::SagaMapView& view, game::SceneLoader& flow);

}  // namespace scenes
