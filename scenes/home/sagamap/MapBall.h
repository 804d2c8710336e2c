#pragma once

namespace engine {
class GameObject;
}
namespace game {
class SagaMapPlayerAvatar;
}

namespace scenes {

game::SagaMapPlayerAvatar& AddMapBall(engine::GameObject& map);      // the player's ball, bouncing on the chosen level
game::SagaMapPlayerAvatar& AddWorldBall(engine::GameObject& place);  // the same on the world map, where it also spins

}  // namespace scenes
