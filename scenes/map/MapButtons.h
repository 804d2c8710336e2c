#pragma once

namespace engine {
class GameObject;
}
namespace game {
class SagaMapView;
class SceneLoader;
}  // namespace game

namespace scenes {

inline constexpr float playButtonTop = 452;  // from the lower edge of the screen, in canvas units

// What can be pressed over the map: PLAY, the ways back to the player's level, settings; and what he owns.
void AddMapButtons(engine::GameObject& map, game::SagaMapView& view, game::SceneLoader& flow);

}  // namespace scenes
