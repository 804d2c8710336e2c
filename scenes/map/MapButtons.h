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

inline constexpr float playButtonTop = 452;  // from the lower edge of the screen, in canvas units

// Both home screens: the player, what he owns, settings, and what goes on beside the path.
void AddHomeTop(engine::Rect& screen);

// What can be pressed over the map: PLAY and the ways back to the player's level.
void AddMapButtons(engine::GameObject& map, game::SagaMapView& view, game::SceneLoader& flow);

}  // namespace scenes
