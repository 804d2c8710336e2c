#pragma once
#include "base/Curve.h"
#include "game/common/Game.h"
#include "game/common/helpers/Orders.h"

namespace game {

// A round shadow below the ball. It shrinks while the ball rises, and disappears if no ring is near enough.
class PlayerBlobShadow : public Component {
 public:
  Ref<Transform> projector;  // shows the shadow; must be a separate object, which this component moves and scales
  float maxDistance = 3;     // greatest distance to the ring
  float maxSize = 1;
  Curve sizeOverDistance = Curve::Linear(0, 1, 1, 0);

 protected:
  void OnCreated() override;
  void OnLateFrame() override;
  int LateOrder() const override { return LateMove::AfterBall; }
};

}  // namespace game
