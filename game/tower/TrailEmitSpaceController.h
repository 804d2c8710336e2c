#pragma once
#include "game/Game.h"

namespace engine {
class Trail;
}

namespace game {

// Keeps the trail of the ball upright while the view turns: it shows how fast the ball falls, not where it went round
// the tower.
class TrailEmitSpaceController : public Component {
 public:
  Ref<engine::Trail> trail;

 protected:
  void OnCreated() override;
  void OnLateFrame() override;
  int LateOrder() const override { return 1; }  // after the trail has taken its new point

 private:
  Ref<Transform> _legacyParent;  // the ball
  std::vector<Vec3> _positions;
};

}  // namespace game
