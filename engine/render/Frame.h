#pragma once
#include <array>

#include "base/Maths.h"

namespace engine {

// Values for all shaders. Order and gaps must match assets/shaders/frame.glsl. Only this folder uses it.
struct Frame {
  std::array<float, 16> toClip{};
  base::Vec3 eye;
  float seconds = 0;
  base::Vec3 light;
  float fever = 0;
  base::Vec3 sun;
  float fog = 0;
  base::Vec3 skyTop;
  float height = 0;
  base::Vec3 skyBottom;
  float ringCount = 0;
  base::Vec3 right;
  float clouds = 0;
  base::Vec3 up;
  float burning = 0;
  base::Vec3 ringColor;
  float unused2 = 0;
  base::Vec3 ball;
  float ballRadius = 0;
  std::array<float, 16> ringHeights{};
  base::Vec3 hit;
  float pressed = 0;
  base::Vec3 pressReach = {1, 1, 1};
  float fatal = 0;
  base::Vec2 screen;
  base::Vec2 ballShadow;
  std::array<float, 4> ground{};  // see Ground::Area
};

}  // namespace engine
