#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/Orders.h"

namespace game {

// The camera of the second mode. It looks down at the tower and follows the ball down, but never up. To its left lies
// the shop, to its right the island of buildings, which it sees from the front.
class GameCamera : public Component {
 public:
  static constexpr float ShopX = -90, TowerX = 0, BaseX = 90;

  float yOffset = 19.5f;  // above what it follows
  Ref<GameObject> target;
  // Degrees, on usual screens; tall ones see more above and below, so that the wheel of rewards is whole. 0: that of
  // its Camera, on all screens.
  float fieldOfView = 0;
  float fieldOfViewAtTop = 0;  // over the top of the tower, where the ball bounces highest and the HUD lies above it

  void SetTarget(Ref<GameObject> object);  // none: it stays at its height
  void CacheTargetTransform();             // after the target was set by hand
  void SetCameraBaseRotation();
  void SetPositionX(float x, float seconds);  // slides to one of the three views
  void ResetPosition();                       // to the top of the tower
  float PositionX() const { return positionX_; }
  void Shake(float seconds, float frequency, float amplitudeFactor);

 private:
  void OnStart() override;
  void OnDisabled() override { offsetVector_ = {}; }  // which ends a shake
  void OnLateFrame() override;
  int LateOrder() const override { return LateMove::Camera; }
  void MoveTo(Vec3 position);
  void FitScreen();
  Routine Shaking(float seconds, float frequency, float amplitudeFactor);

  Vec3 offsetVector_, shownOffset_;  // of a shake: in this frame, and the part of the place that it is now
  Ref<Transform> targetTransform_;
  Vec3 baseEuler_;
  float positionX_ = TowerX;
  Playback slide_, turn_;
  RoutineHandle shake_;
};

}  // namespace game
