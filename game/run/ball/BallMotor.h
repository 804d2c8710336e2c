#pragma once
#include "game/common/Game.h"

namespace game {
class BallSquashStretch;

// The parts of the ball that the motor uses. In this class and in the other contexts of the ball, a function that
// returns a reference lets its caller change the field of the ball.
class IBallMotorContext {
 public:
  virtual ~IBallMotorContext() = default;
  virtual BallSquashStretch& BallSquashStretchSystem() = 0;
  virtual int currentPlatformId() const = 0;
  virtual float startDrag() const = 0;
  virtual float finalDrag() const = 0;
  virtual bool& ignoreObstaclesThisFrame() = 0;
  virtual bool& isActive() = 0;
  virtual bool& setUpvelocity() = 0;
  virtual bool& setSmallBounceVelocity() = 0;
  virtual bool& setBigBounceVelocity() = 0;
  virtual bool& setMegaBounceVelocity() = 0;
  virtual bool& setUpvelocityDown() = 0;
  virtual Body& m_rigidbody() = 0;
  virtual Transform& transform() = 0;
};

// Turns requested bounces into velocity, one in each physics step. Also sets the damping, which depends on the height.
class BallMotor {
 public:
  explicit BallMotor(IBallMotorContext& ball) : player_(ball) {}

  bool isInMagnetBehavior = false;  // a magnet holds the ball

  void PhysicsStep();
  void RefreshDamping();  // cheap while ring and configuration stay the same
  float GetDrag() const;
  void StopBall();
  void ResetForNewLevel();

 private:
  // All values on which the damping depends. The body gets a new damping only when one of them changes.
  struct DampingInputs {
    int index = -2147483647 - 1;
    int count = -1;
    float start = 0;
    float end = 0;
    bool endless = false;
    bool operator==(const DampingInputs&) const = default;
  };

  void ServeBounceRequest(Body& body);

  IBallMotorContext& player_;
  DampingInputs damping_;
};

}  // namespace game
