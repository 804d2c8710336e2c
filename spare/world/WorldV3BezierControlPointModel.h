#pragma once
#include <array>

#include "engine/scene/Transform.h"
#include "game/common/Game.h"

namespace game {

// One piece of a Bézier curve. It begins at the object; `a` and `b` are control points. The end of the piece is not
// stored here.
class WorldV3BezierControlPointModel : public Component {
 public:
  Vec3 a, b;  // in local space

  std::array<Vec3, 3> GetControlPoints() const {  // in world space
    return {Place().Position(), Place().ToWorld(a), Place().ToWorld(b)};
  }
};

}  // namespace game
