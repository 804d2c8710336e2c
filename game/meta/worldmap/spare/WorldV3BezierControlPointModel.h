#pragma once
#include <array>

#include "engine/scene/Transform.h"
#include "game/Game.h"

namespace game {

// One piece of a curved way: its object is where it begins, `a` and `b` bend it.
class WorldV3BezierControlPointModel : public Component {
 public:
  Vec3 a, b;  // placed by the author, as the object sees them

  std::array<Vec3, 3> GetControlPoints() const {  // in the world
    return {Place().Position(), Place().ToWorld(a), Place().ToWorld(b)};
  }
};

}  // namespace game
