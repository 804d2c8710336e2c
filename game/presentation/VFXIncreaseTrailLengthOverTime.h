#pragma once
#include "base/Curve.h"
#include "game/Game.h"

namespace engine {
class Trail;
}

namespace game {

// A trail that grows whenever its object is shown.
class VFXIncreaseTrailLengthOverTime : public Component {
 public:
  Ref<engine::Trail> trailRenderer;
  float startTime = 0.05f, endTime = 0.5f;  // how long its points last, in seconds
  float duration = 1;
  Curve curve = Curve::EaseInOut();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace game
