#pragma once
#include <vector>

namespace game {

// How far the player can turn the tower while the ball is in the air. Used to check and to generate levels.
class BallModel {
 public:
  static constexpr float MaxSimulatedTime = 10;  // seconds

  float width = 0;         // width of the ball, in degrees of a ring
  float turnSpeed = 0;     // degrees per second
  float bouncePeriod = 0;  // shortest time in seconds between two bounces on the same ring

  static BallModel FromConfigs(float width, float turnSpeed);  // with the ball's current configuration

  float BounceTurn() const { return turnSpeed * bouncePeriod; }
  // How far the player can turn the tower, in degrees, while the ball falls from the ring of its last bounce to `drop`
  // below it.
  float FallTurn(float drop) const;
  // Returns the seconds from a bounce until the ball comes down to `height`, which is negative below the bounce.
  float TimeToHeight(float damping, float height) const;

 private:
  int StepsToHeight(float damping, float height) const;

  float upVelocity_ = 0;
  float gravity_ = 0;
  std::vector<float> dampings_;  // damping of the air, which changes on the way down the tower
};

}  // namespace game
