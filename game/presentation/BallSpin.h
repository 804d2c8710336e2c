#pragma once
#include "game/Game.h"

namespace game {
class IPlayerPresentationContext;

// Turns the visible ball: while it falls, at a speed that grows with its fall, and a little after each bounce.
class BallSpin {
 public:
  explicit BallSpin(IPlayerPresentationContext& ball) : player_(ball) {}

  void Turn();  // call in each frame
  void ChooseBounceSpin();
  void Reset();

 private:
  void TurnByFall(Transform& visual, float seconds);

  IPlayerPresentationContext& player_;
  Vec3 fallSpin_;       // degrees per second
  Vec3 fallSpinEuler_;  // of the current fall, for each unit of speed
  bool wasFalling_ = false;
};

}  // namespace game
