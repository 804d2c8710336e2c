#pragma once
#include "game/common/Game.h"

namespace game {
class IPlayerPresentationContext;

// Turns the visible ball: the faster it falls, the faster it turns. It also turns a little after each bounce.
class BallSpin {
 public:
  explicit BallSpin(IPlayerPresentationContext& ball) : player_(ball) {}

  void Turn();              // call in each frame
  void ChooseBounceSpin();  // call at each bounce
  void Reset();

 private:
  void TurnByFall(Transform& visual, float seconds);

  IPlayerPresentationContext& player_;
  Vec3 fallSpin_;       // degrees per second
  Vec3 fallSpinEuler_;  // of the current fall, for each unit of speed
  bool wasFalling_ = false;
};

}  // namespace game
