#pragma once
#include "base/Curve.h"
#include "game/Game.h"

namespace game {

// Lets a splat fade each time it comes out of its pool, and gives it back there. Only with the improved graphics.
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

  float authored_ = 1;  // how opaque the splat is at first
};

}  // namespace game
