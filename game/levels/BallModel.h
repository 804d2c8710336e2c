#pragma once
#include <vector>

namespace game {

// How far the player can turn the tower while the ball is in the air. Judges and makers of levels reckon with it.
class BallModel {
 public:
  static constexpr float MaxSimulatedTime = 10;  // seconds

  float width = 0;         // of the ball, in degrees of a ring
  float turnSpeed = 0;     // degrees per second
  float bouncePeriod = 0;  // seconds from one bounce to the next on the same ring, at the shortest

  static BallModel FromConfigs(float width, float turnSpeed);  // of the ball as it is configured now

  float BounceTurn() const { return turnSpeed * bouncePeriod; }
  float FallTurn(float drop) const;                       // while it falls that far below where it bounced
  float TimeToHeight(float damping, float height) const;  // from a bounce until it comes down to that height

 private:
  int StepsToHeight(float damping, float height) const;

  float upVelocity_ = 0;
  float gravity_ = 0;
  std::vector<float> dampings_;  // of the air, which changes on the way down the tower
};

}  // namespace game
