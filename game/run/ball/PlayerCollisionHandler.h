#pragma once
#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {
class BallMotor;
class colorSchemen;
class FinalDiskLuck;
class PlatformProgressTracker;
class PlayerDecalController;
class PlayerPowerUpSystem;
class PlayerPresentation;
class PlayerRunFlow;
class PlayerRunTracking;
struct DiskLuckReward;

class IPlayerCollisionHandlerContext {
 public:
  virtual ~IPlayerCollisionHandlerContext() = default;
  virtual void ReportScoreAward(int amount) = 0;
  virtual void ReportComboAward(int amount, bool force) = 0;
  virtual BallMotor& BallMotorSystem() = 0;
  virtual int& boostCounter() = 0;
  virtual bool& bossLevel() = 0;
  virtual bool& bounceHapticLocked() = 0;
  virtual Ref<game::colorSchemen> colorSchemen() const = 0;
  virtual Ref<Transform>& currentPlatform() = 0;
  virtual int currentPlatformId() const = 0;
  virtual int& FeverCoinsCollected() = 0;
  virtual bool& ignoreObstaclesThisFrame() = 0;
  virtual bool& isActive() = 0;
  virtual bool& isInBoost() = 0;
  virtual bool& isInFever() = 0;
  virtual bool& isInShield() = 0;
  virtual bool isSpotAvailable() const = 0;
  virtual bool& onFever() = 0;
  virtual Ref<Body> m_rigidbody() const = 0;
  virtual void OnFeverStart() = 0;  // OnFeverStart and OnFeverEnd raise the ball's events
  virtual void OnFeverEnd() = 0;
  virtual float pitch() const = 0;
  virtual PlatformProgressTracker& PlatformProgressTrackerSystem() = 0;
  virtual PlayerDecalController& PlayerDecalControllerSystem() = 0;
  virtual PlayerPresentation& PlayerPresentationSystem() = 0;
  virtual PlayerRunFlow& PlayerRunFlowSystem() = 0;
  virtual PlayerRunTracking& PlayerRunTrackingSystem() = 0;
  virtual PlayerPowerUpSystem& PowerUps() = 0;
  virtual int& RewardCoinsCollected() = 0;
  virtual int& scoreInRow() = 0;
  virtual bool& setBigBounceVelocity() = 0;
  virtual bool& setUpvelocity() = 0;
  virtual bool& setUpvelocityDown() = 0;
};

// Decides what each contact of the ball causes: a bounce, a broken ring, a pick-up, a lost life, or the end of the run.
class PlayerCollisionHandler {
 public:
  explicit PlayerCollisionHandler(IPlayerCollisionHandlerContext& ball) : player_(ball) {}

  void OnContactEnter(const Contact& contact);
  void OnContactExit(const Contact& contact);
  void OnVolumeEnter(Collider& collider);
  // Call when the ball's object is activated again. A magnet that still touches the ball then catches it again.
  void Resume() { LeaveMagnet(); }
  void SuspendForLevelTransition();
  void ResumeAfterLevelTransition() { suspended_ = false; }

 private:
  // Returns true if the contact needs no further effects.
  bool HandleNormalCollision(const Contact& contact, Collider& collider);
  bool HandleBoostCollision(const Contact& contact, Collider& collider);
  bool HandleFail(Collider& collider);  // returns true if a shield or a pick-up's fever saved the ball
  bool HandleFinish(const Contact& contact, Collider& collider);
  void HandleBlockedCollision(const Contact& contact, Collider& collider);
  void HandleBonusEndCollision(Collider& collider);
  void HandleBreakableCollision();
  void Land(Collider& collider);
  void EndChargedFever(Collider& collider);
  void Bounce(bool repeated);
  void BoostHitPlatform(Collider& collider);
  void SpinDisk(FinalDiskLuck& disk, const Contact& contact);
  void TakeBoost(Collider& collider);
  void TakeCoin(Collider& collider);
  void OnLuckDiskStop(const DiskLuckReward& reward);
  void LeaveMagnet();
  void LeaveSplat();
  void EndFever();

  IPlayerCollisionHandlerContext& player_;
  bool suspended_ = false;
  Turn run_;
  Ref<Collider> magnet_;  // the magnet that holds the ball, or that has held it last
  bool isHeld_ = false;
  Ref<FinalDiskLuck> boundLuckDisk_;
  Playback diskRewardDelay_;
};

}  // namespace game
