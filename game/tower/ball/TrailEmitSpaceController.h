#pragma once
#include "game/Game.h"
#include "game/kits/Orders.h"
#include "game/tower/ball/TrailCurveUtility.h"

namespace engine {
class Trail;
}

namespace game {
class BallVisualMotion;

// Shapes the trail of the ball: a smooth curve along its way round the tower, or, when the configuration does not want
// that, an upright line above it.
class TrailEmitSpaceController : public Component {
 public:
  Ref<engine::Trail> trail;
  float curveSegmentLength = 0.2f;
  float pathSmoothingDistance = 0.6f;
  float maxTrailLength = 6;     // 0: as long as the way
  float rememberedTime = 0.2f;  // seconds of the way
  TrailCurveUtility::Orbit follow;

 protected:
  void OnCreated() override;
  void OnLateFrame() override;
  int LateOrder() const override { return LateMove::AfterBall; }

 private:
  void StandUpright();
  void DrawCurve();
  void Forget();

  Ref<Transform> legacyParent_;  // the ball
  Ref<BallVisualMotion> motion_;
  int resetVersion_ = 0;
  bool customTrailEnabled_ = false;
  std::vector<Vec3> positions_;  // the way, the oldest first
  std::vector<double> times_;
  std::vector<Vec3> smoothedPositions_, curvePositions_;
};

}  // namespace game
