#pragma once
#include "game/common/Game.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {

// Shows the start of a booster: its picture appears large over the tower, and shrinks.
class BoosterFlash : public Component, public SurvivesLevelChange {
 public:
  Ref<Transform> content;
  // In seconds. The picture stays for `stay`, and then shrinks for `fxDuration`. If it moves down before it shrinks,
  // moving takes `fxDuration`, and shrinking takes `secondsToVanish`.
  float stay = 1, fxDuration = 1;
  float secondsToVanish = 0;

  void Play(float distance = 0);  // if above 0, the picture moves down by this distance before it shrinks
  void SuspendForLevelTransition() override;

 private:
  void OnCreated() override;

  bool wasPlayed_ = false;
  Vec3 place_, scale_ = {1, 1, 1};  // as placed in the scene
};

}  // namespace game
