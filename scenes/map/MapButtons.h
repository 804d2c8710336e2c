#pragma once

namespace engine {
class GameObject;
}
namespace game {
class SagaMapView;
class SceneLoader;
}  // namespace game

namespace scenes {

// What can be pressed over the map: PLAY, the ways back to the player's level, settings; and what he owns.
void AddMapButtons(engine::GameObject& map, game::SagaMapView& view, game::SceneLoader& flow);

}  // namespace scenes
