#pragma once
#include "game/Game.h"

namespace game {
class IPlayerPresentationContext;

// How the ball turns: while it falls, the faster the more, and a little after each bounce.
class BallSpin {
 public:
  explicit BallSpin(IPlayerPresentationContext& ball) : player_(ball) {}

  void Turn();  // in every frame
  void ChooseBounceSpin();
  void Reset();

 private:
  void TurnByFall(Transform& visual, float seconds);

  IPlayerPresentationContext& player_;
  Vec3 fallSpin_;       // degrees per second
  Vec3 fallSpinEuler_;  // of the present fall, for each unit of speed
  bool wasFalling_ = false;
};

}  // namespace game
