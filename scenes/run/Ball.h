#pragma once

namespace engine {
class Scene;
}  // namespace engine
namespace game {
class mc;
}

namespace scenes {

inline constexpr float ballRadius = 1.7f;   // of the drawn ball
inline constexpr float footRadius = 0.92f;  // of the collider, a smaller sphere at the ball's foot
inline constexpr float restingHeight = 16;  // Y of the ball's middle on the start platform; the camera depends on it
game::mc& AddBall(engine::Scene& scene);    // the caller must set its colorSchemen

}  // namespace scenes
