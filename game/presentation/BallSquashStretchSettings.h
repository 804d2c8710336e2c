#pragma once
#include "base/Curve.h"
#include "game/Game.h"

namespace game {

// How far the ball stretches at which vertical speed.
struct BallSquashStretchSettings {
  Ref<Transform> root;  // what is stretched: the looks of the ball, not its body
  Curve speedToStretchCurve = Curve({{0, 0}, {25, 0.35f}, {60, 0.65f}, {120, 0.85f}, {210, 1}});
  float strength = 1;  // of the squash when it lands; a skin may be harder or softer
};

}  // namespace game
