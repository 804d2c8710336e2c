#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {
class SagaMapLevelObject;
class SagaMapView;

// Scrolls the map along Z: with the finger, on after it, and by itself to a level. Its own place is a point just over
// the path; the author hangs the real camera below it. Speeds and brakes hold for frames of 1/60 s.
class SagaMapCameraController : public KnownFromStart<SagaMapCameraController> {
 public:
  // ---- placed by the author ----
  Ref<SagaMapView> sagaMapView;   // else the one that there is
  float touchSensitivity = 0.3f;  // tenths of a unit for each pixel
  float touchThreshold = 30;      // pixels, until a touch scrolls
  float touchDeceleration = 0.8f;
  Vec2 moveVelocityClamp = {-1.5f, 1.5f};
  Vec2 viewRange = {-1, 15};           // how far behind and ahead of it levels are seen
  Vec2 sweetSpotRange = {1.2f, 1.8f};  // so close to its target a move by itself ends
  bool useCustomTarget = false;        // moves that in place of itself, as the levels themselves
  Ref<Transform> customTarget;         // none: it moves itself
  float autoMoveSmooth = 4;            // from there on it slows down
  float autoMoveSpeed = 0.2f;
  float viewMargin = 0;  // how far one can pull beyond the ends of the map
  Vec3 bounceShake;
  Ref<engine::Camera> Camera;  // off until the navigation bar is there

  // ---- for the map ----
  Vec2 VisibleRange() const;  // along Z
  // The map ends here: down, where the levels begin, or up. `past`: so far beyond it the view is already.
  void SetCameraLock(bool down, float past = 0);
  void ForgetCameraLocks();  // other levels can be seen now
  bool lockDown = false, lockUp = false;

  // Until it is at that level, or else for ever: with 1 on, with -1 back.
  void ActivateAutoMove(Ref<SagaMapLevelObject> newTargetLevelObject, int direction, bool manual);
  void AutoMoveToLevel(int targetLevelID, Ref<SagaMapLevelObject> newTargetLevelObject, bool manual);
  void MoveTo(SagaMapLevelObject& level, bool manual);  // whichever side it is on
  void StopAutoMove();
  bool autoMove = false;
  bool autoMoveIsManual = false;                 // the player has tapped the level
  Ref<SagaMapLevelObject> targetLevelObject;     // none while the level has no object yet
  bool IsMoving() const;                         // by itself, or still from a flick
  bool WasHalted() const { return wasHalted_; }  // by the latest touch, after a flick: it is no tap on a level

  void CustomMoveReverseStart();
  void DoBounceScreenShake();  // when the ball lands; not while the map moves
  void ApplyScrollRemoteConfig();
  static bool CanExecute();        // somebody watches the finger
  bool IsThresholdPassed() const;  // it has gone far enough to scroll

 private:
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  void OnEnabled() override { velocity_ = 0; }  // else it would roll on after a level
  void MoveOn(float frames);
  void Drag(float frames);
  void PullBack(float offset);
  bool IsBeyondLock() const;
  void MoveBy(float z);
  float Direction() const;
  float ViewZ() const;  // along the path, whatever moves
  Vec3 TargetAt(float viewZ) const;

  Ref<Transform> moveTarget_;
  float velocity_ = 0;
  bool wasHalted_ = false;
  float flick_ = 0;  // the velocity of the latest frames: a finger may rest in the last one
  float currentZLock_ = 0;
  bool lastLockType_ = false;  // down
  int autoMoveDirection_ = 0;
  Playback currentLimitTween_, bounceTween_;
};

}  // namespace game
