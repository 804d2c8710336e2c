#pragma once
#include "engine/scene/Transform.h"
#include "game/common/Game.h"
#include "game/world/state/IContinent.h"

namespace game {

// A region of the world, as a box around its object. See WorldV3SimulationController::regionBounds.
class WorldV3BoundsModel : public Component, public IContinent {
 public:
  Vec3 size;

  engine::Bounds Bounds() const override {
    const Vec3 middle = Place().LocalPosition();
    return {middle - size * 0.5f, middle + size * 0.5f};
  }
};

}  // namespace game
