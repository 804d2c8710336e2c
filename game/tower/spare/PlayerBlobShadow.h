#pragma once
#include "base/Curve.h"
#include "game/Game.h"
#include "game/kits/Orders.h"

namespace game {

// A round shadow on what is below the ball. It shrinks as the ball rises, and is gone where nothing is near enough.
class PlayerBlobShadow : public Component {
 public:
  Ref<Transform> projector;  // an object of its own with the picture; gets place and size
  float maxDistance = 3;     // down to the ring
  float maxSize = 1;
  Curve sizeOverDistance = Curve::Linear(0, 1, 1, 0);

 protected:
  void OnCreated() override;
  void OnLateFrame() override;
  int LateOrder() const override { return LateMove::AfterBall; }
};

}  // namespace game
