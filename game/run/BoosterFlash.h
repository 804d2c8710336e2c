#pragma once
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"

namespace game {

// Shows the start of a booster: its picture appears large over the tower, and shrinks.
class BoosterFlash : public Component, public SurvivesLevelChange {
 public:
  Ref<Transform> content;
  float stay = 1, fxDuration = 1;  // seconds before the picture shrinks, and seconds for shrinking
  float secondsToVanish = 0;       // seconds to vanish after the picture has come down

  void Play(float distance = 0);  // a positive distance: the picture first comes down over the tower by this distance
  void SuspendForLevelTransition() override;

 private:
  void OnCreated() override;

  bool wasPlayed_ = false;
  Vec3 place_, scale_ = {1, 1, 1};  // as placed in the scene
};

}  // namespace game
