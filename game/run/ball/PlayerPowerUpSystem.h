#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/run/ball/FeverTypes.h"

namespace game {
class PlatformProgressTracker;
class PlayerPresentation;
class PlayerRunTracking;

class IPlayerPowerUpSystemContext {
 public:
  virtual ~IPlayerPowerUpSystemContext() = default;
  virtual int currentPlatformId() const = 0;
  virtual float& feverSpinEndTime() = 0;
  virtual bool& isInBoost() = 0;
  virtual bool& isInFever() = 0;
  virtual bool& isInShield() = 0;
  virtual bool& onFever() = 0;
  virtual Ref<Body> m_rigidbody() const = 0;
  virtual void OnFeverStart() = 0;  // raises the ball's event
  virtual PlatformProgressTracker& PlatformProgressTrackerSystem() = 0;
  virtual PlayerPresentation& PlayerPresentationSystem() = 0;
  virtual PlayerRunTracking& PlayerRunTrackingSystem() = 0;
  virtual int& scoreInRow() = 0;
  virtual Ref<Sound> shieldActivate() const = 0;
  virtual RoutineHandle StartRoutine(Routine routine) = 0;
  virtual void StopRoutine(RoutineHandle& routine) = 0;
};

// The boost of one level. Each level begins with a new one.
struct BoostState {
  bool pendingDisableBoost = false;  // the next contact ends the boost
  FeverTypes currentBoostType = FeverTypes::Default;
  int boostStepCount = 0;  // number of rings that the boost still breaks
  float boostStepSize = 0;
  bool stopBoostSafe = false;  // the boost has ended, but the next contact still belongs to it
  bool boostPraiseShownAtPickup = false;
};

// The special states of the ball: the combo fever, which ends with a landing; the timed fever of a pick-up; the shield;
// and the boost, which breaks ring after ring.
class PlayerPowerUpSystem : public BoostState {
 public:
  explicit PlayerPowerUpSystem(IPlayerPowerUpSystemContext& ball) : player_(ball) {}
  ~PlayerPowerUpSystem() { timedFever_.Stop(); }

  void StartFever();
  void Fever();
  void Shield();
  void Boost(int stepCount, float boosterStepSize, FeverTypes boostType);
  void StopBoost();
  void Suspend();
  void Resume();
  void ResetForNewLevel();
  void PhysicsStep();  // call before the physics moves the ball

 private:
  void GoOnBoosting();
  Routine RunBoost();
  void BreakNextRing();
  void AwaitNextRing();

  IPlayerPowerUpSystemContext& player_;
  RoutineHandle boostRoutine_;
  Playback timedFever_;
  Ref<GameObject> awaited_;  // the next ring that the boost breaks
  double awaitedUntil_ = 0;  // game time at which it breaks
};

}  // namespace game
