#pragma once
#include "base/Curve.h"
#include "game/Game.h"

namespace game {

// Lets a splat fade as soon as it is there, and gives it back to its pool.
class PlayerDecalAnimator : public Component {
 public:
  Ref<Renderer> renderer;
  float lifetime = 0.5f;
  Curve opacityOverLifetime = Curve::EaseInOut(0, 1, 1, 0);

 protected:
  void OnCreated() override;

 private:
  void Show(float share);
};

}  // namespace game
