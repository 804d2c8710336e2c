#pragma once
#include <vector>

#include "game/common/Game.h"
#include "game/common/helpers/Orders.h"

namespace engine {
class Trail;
}

namespace game {
class BallVisualMotion;

// Shapes the ball's trail as GraphicSettingsConfig says: a smooth curve along the ball's way around the tower, an
// upright line above the ball, or an ordinary trail.
class TrailEmitSpaceController : public Component {
 public:
  Ref<engine::Trail> trail;  // its duration defines how long the way is remembered
  // Draws the smooth curve; may be the same object as `trail`; if null, there is never a smooth curve.
  Ref<engine::Trail> curve;
  float horizontalDeadZone = 0.2f;  // distance around the tower that the ball moves before the curve follows
  float horizontalFollowSmoothTime = 0.04f;
  float maxHorizontalOffset = 0.4f;
  float curveSegmentLength = 0.2f;
  float pathSmoothingDistance = 0.6f;
  float maxTrailLength = 6;  // 0: no limit
  float renderDepthOffset = 0.5f;

  void RequestConfigRefresh() { configDirty_ = true; }

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnLateFrame() override;
  void OnDisabled() override;
  int LateOrder() const override { return LateMove::AfterBall; }

 private:
  void ApplyRemoteConfig();
  void StartCustomTrail();
  void StopCustomTrail();
  void StandUpright();
  void DrawCurve();
  void Forget();

  Ref<Transform> legacyParent_;  // original parent of the trail: the ball
  Ref<BallVisualMotion> motion_;
  int resetVersion_ = 0;
  bool configDirty_ = false, customTrailEnabled_ = false, legacyWorldSpace_ = false;
  bool isFollowing_ = false;  // false: the curve begins at the ball's position
  float followAngle_ = 0, followAngularVelocity_ = 0;
  std::vector<Vec3> positions_;  // points of the way, the oldest first
  std::vector<double> times_;
  std::vector<Vec3> smoothedPositions_, curvePositions_;
};

}  // namespace game
