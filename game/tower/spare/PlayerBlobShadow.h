#pragma once
#include "base/Curve.h"
#include "game/Game.h"
#include "game/kits/Orders.h"

namespace game {

// A round shadow under the ball that shrinks as the ball rises.
class PlayerBlobShadow : public Component {
 public:
  Ref<Transform> projector;  // gets the size
  float maxDistance = 3;     // down to the ring
  float maxSize = 1;
  Curve sizeOverDistance = Curve::Linear(0, 1, 1, 0);

 protected:
  void OnCreated() override;
  void OnLateFrame() override;
  int LateOrder() const override { return LateMove::AfterBall; }
};

}  // namespace game
