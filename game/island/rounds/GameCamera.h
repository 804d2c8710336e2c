#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/Orders.h"

namespace game {

// The camera of the second mode. At the tower, it looks down and follows the ball down, but never up. The shop is to
// the left of the tower. The island is to the right, and the camera looks straight ahead there.
class GameCamera : public Component {
 public:
  static constexpr float ShopX = -90, TowerX = 0, BaseX = 90;

  float yOffset = 19.5f;  // distance above the target
  Ref<GameObject> target;
  // In degrees, for usual screens. Tall screens show more above and below, so that the whole reward wheel is visible.
  // 0: the value of the Camera, on all screens.
  float fieldOfView = 0;
  float fieldOfViewAtTop = 0;  // a wider view for the top of the tower, where the HUD would cover the ball; 0: none

  void SetTarget(Ref<GameObject> object);  // null: keeps the current height
  void CacheTargetTransform();             // call after changing `target` directly
  void SetCameraBaseRotation();
  void SetPositionX(float x, float seconds);  // slides to ShopX, TowerX or BaseX
  void ResetPosition();                       // moves the camera up to the height of the tower's top
  float PositionX() const { return positionX_; }
  void Shake(float seconds, float frequency, float amplitudeFactor);

 private:
  void OnStart() override;
  void OnDisabled() override { offsetVector_ = {}; }  // ends a shake
  void OnLateFrame() override;
  int LateOrder() const override { return LateMove::Camera; }
  void MoveTo(Vec3 position);
  void FitScreen();
  Routine Shaking(float seconds, float frequency, float amplitudeFactor);

  Vec3 offsetVector_, shownOffset_;  // of a shake: for this frame, and the part that the position already includes
  Ref<Transform> targetTransform_;
  Vec3 baseEuler_;
  float positionX_ = TowerX;
  Playback slide_, turn_;
  RoutineHandle shake_;
};

}  // namespace game
