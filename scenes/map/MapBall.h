#pragma once

namespace engine {
class GameObject;
}
namespace game {
class SagaMapPlayerAvatar;
}

namespace scenes {

game::SagaMapPlayerAvatar& AddMapBall(engine::GameObject& map);      // the player's ball, bouncing on his level
game::SagaMapPlayerAvatar& AddWorldBall(engine::GameObject& place);  // on the map of the world, where it spins, too

}  // namespace scenes
