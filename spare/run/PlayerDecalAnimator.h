#pragma once
#include "base/Curve.h"
#include "game/common/Game.h"

namespace game {

// Fades a splat each time it is taken from its pool, then returns it to the pool. Does nothing without
// ImprovedGraphicsConfig::HasImprovedGameplayGraphics.
class PlayerDecalAnimator : public Component {
 public:
  Ref<Renderer> renderer;
  float lifetime = 0.5f;
  Curve opacityOverLifetime = Curve::EaseInOut(0, 1, 1, 0);

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Show(float share);

  float authored_ = 1;  // original opacity of the splat
};

}  // namespace game
