#pragma once
#include "base/Curve.h"
#include "game/common/Game.h"

namespace engine {
class Trail;
}

namespace game {

// Makes a trail grow each time its object becomes active.
class VFXIncreaseTrailLengthOverTime : public Component {
 public:
  Ref<engine::Trail> trailRenderer;
  float startTime = 0.05f, endTime = 0.5f;  // seconds that the points of the trail last, at the start and at the end
  float duration = 1;
  Curve curve = Curve::EaseInOut();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace game
