/*
 * Simulates the ball's flight under gravity and air damping in fixed steps, and turns flight times
 * into degrees of tower rotation. FromConfigs has to set speed, gravity and dampings before it
 * simulates the bounce period from them. Where dampings differ, the shortest time wins, so the
 * player is credited with the least turning.
 */
#include "game/levels/difficulty/BallModel.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/Clock.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/Config.h"

namespace game {

// Counts time in whole physics steps. Adding up the length of a step would give slightly too small values.
static const int stepsPerSecond = static_cast<int>(std::lround(1 / engine::Clock::StepTime));

BallModel BallModel::FromConfigs(float width, float turnSpeed) {
  const auto& tweaks = Config<KWGameplayTweaksConfig>();
  BallModel ball;
  ball.width = width;
  ball.turnSpeed = turnSpeed;
  ball.upVelocity_ = tweaks.mcUpVelocity;
  ball.gravity_ = std::abs(static_cast<float>(tweaks.Gravity));
  ball.dampings_ = {tweaks.startDrag, tweaks.finalDrag};
  ball.bouncePeriod = MaxSimulatedTime;
  for (const float damping : ball.dampings_) {
    ball.bouncePeriod = std::min(ball.bouncePeriod, ball.TimeToHeight(damping, 0));
  }
  return ball;
}

int BallModel::StepsToHeight(float damping, float height) const {
  const int most = static_cast<int>(MaxSimulatedTime) * stepsPerSecond;
  const float step = engine::Clock::StepTime;
  float y = 0, speed = upVelocity_;
  int steps = 1;
  for (; steps < most; ++steps) {
    speed = (speed - gravity_ * step) / (1 + step * damping);
    y += step * speed;
    // A rising ball is also below a positive height, so only a falling one counts. If it never
    // arrives, the loop ends at the time limit.
    if (speed <= 0 && y <= height) break;
  }
  return steps;
}

float BallModel::TimeToHeight(float damping, float height) const {
  return static_cast<float>(StepsToHeight(damping, height)) / static_cast<float>(stepsPerSecond);
}

float BallModel::FallTurn(float drop) const {
  if (dampings_.empty()) return 0;
  int fewest = static_cast<int>(MaxSimulatedTime) * stepsPerSecond;
  for (const float damping : dampings_) {
    // Subtracts the bounce itself, which ends at height 0. If the ball is back after 60 steps and
    // reaches the lower ring after 75, the fall takes 15.
    fewest = std::min(fewest, StepsToHeight(damping, -drop) - StepsToHeight(damping, 0));
  }
  return turnSpeed * static_cast<float>(fewest) / static_cast<float>(stepsPerSecond);
}

}  // namespace game
