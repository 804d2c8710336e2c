#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/run/navbarandclouds/IMapCamera.h"

namespace game {
class SagaMapLevelObject;
class SagaMapView;

// Scrolls the map along Z: by touch, after a flick, and automatically to a level. The object is a point just above
// the path; the real camera is its child. Speeds and decelerations are per frame of 1/60 s.
class SagaMapCameraController : public IMapCamera {
 public:
  static Ref<SagaMapCameraController> Instance() {
    return static_cast<SagaMapCameraController*>(IMapCamera::Instance().Get());
  }

  // ---- set in the scene ----
  Ref<SagaMapView> sagaMapView;   // null: uses the one in the scene
  float touchSensitivity = 0.3f;  // dragging by a pixel moves the map by touchSensitivity * touchDeceleration / 10
  float touchThreshold = 30;      // pixels before a touch scrolls
  float touchDeceleration = 0.8f;
  Vec2 moveVelocityClamp = {-1.5f, 1.5f};
  Vec2 viewRange = {-1, 15};           // distances at which levels behind and ahead are visible
  Vec2 sweetSpotRange = {1.2f, 1.8f};  // distances at which an automatic move ends
  bool useCustomTarget = false;        // moves `customTarget`, such as the levels, in place of this object
  Ref<Transform> customTarget;         // null: moves this object
  float autoMoveSmooth = 4;            // distance at which an automatic move slows down
  float autoMoveSpeed = 0.2f;
  float viewMargin = 0;  // how far the map can be pulled beyond its ends
  Vec3 bounceShake;      // how far the view moves when the ball lands

  // ---- for the map ----
  Vec2 VisibleRange() const;  // along Z
  // Call when the view has reached an end of the map, to stop it there. `down`: the end behind the view, otherwise the
  // end ahead. `past`: how far the view has already moved beyond this end. Further calls for the same end do not move
  // the end.
  void SetCameraLock(bool down, float past = 0);
  void ForgetCameraLocks();  // call when the map gets longer
  bool lockDown = false, lockUp = false;

  // Moves to the target. If it is null, moves on until MoveTo sets a target, at most to the end of the map.
  // `direction`: 1 forward, -1 back.
  void ActivateAutoMove(Ref<SagaMapLevelObject> newTargetLevelObject, int direction, bool manual);
  void AutoMoveToLevel(int targetLevelID, Ref<SagaMapLevelObject> newTargetLevelObject, bool manual);
  void MoveTo(SagaMapLevelObject& level, bool manual);  // finds the direction itself
  void StopAutoMove();
  bool autoMove = false;
  bool autoMoveIsManual = false;                 // false: the move leads to the highest level, and the ball follows
  Ref<SagaMapLevelObject> targetLevelObject;     // null while no object stands for the level
  bool IsMoving() const;                         // by finger, after a flick or automatically
  bool WasHalted() const { return wasHalted_; }  // the latest touch stopped a flick: it is no tap on a level

  void CustomMoveReverseStart();
  void DoBounceScreenShake();  // call when the ball lands; does nothing while the map moves or is touched
  void ApplyScrollRemoteConfig();
  bool IsThresholdPassed() const;  // the finger has moved far enough

  // ---- for callers outside this game ----
  static bool CanExecute();  // a SagaMapTouchManager exists

 private:
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  void OnEnabled() override { velocity_ = 0; }  // stops the map, which would still roll after a level
  void MoveOn(float frames);
  void Drag(float frames);
  void PullBack(float offset);
  bool IsBeyondLock() const;
  void MoveBy(float z);
  float Direction() const;
  float ViewZ() const;  // the view's position along the path, even if `customTarget` moves instead
  Vec3 TargetAt(float viewZ) const;

  Ref<Transform> moveTarget_;
  float velocity_ = 0;
  bool wasHalted_ = false;
  float flick_ = 0;  // average speed of the drag, since the finger may rest in its last frame
  float currentZLock_ = 0;
  bool lastLockType_ = false;  // true: down
  int autoMoveDirection_ = 0;
  Playback currentLimitTween_, bounceTween_;
};

}  // namespace game
