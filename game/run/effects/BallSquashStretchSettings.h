#pragma once
#include "base/Curve.h"
#include "game/common/Game.h"

namespace game {

// How much the ball stretches at each vertical speed.
struct BallSquashStretchSettings {
  Ref<Transform> root;  // is stretched; contains only the looks of the ball, not its body
  Curve speedToStretchCurve = Curve({{0, 0}, {25, 0.35f}, {60, 0.65f}, {120, 0.85f}, {210, 1}});
  float strength = 1;  // strength of the squash at a landing; each skin can set it
};

}  // namespace game
