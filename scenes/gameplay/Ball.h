#pragma once

namespace engine {
class Scene;
}  // namespace engine
namespace game {
class mc;
}

namespace scenes {

inline constexpr float ballRadius = 1.7f;   // as drawn
inline constexpr float footRadius = 0.92f;  // what touches rings: a smaller sphere at its foot
inline constexpr float restingHeight = 16;  // on the start platform; the camera reckons with it
game::mc& AddBall(engine::Scene& scene);    // without its colour scheme

}  // namespace scenes
