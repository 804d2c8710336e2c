#pragma once
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"

namespace game {

// A booster begins: its picture appears large over the tower, and shrinks.
class BoosterFlash : public Component, public SurvivesLevelChange {
 public:
  Ref<Transform> content;
  float stay = 1, fxDuration = 1;  // seconds until it goes, and that it takes for that
  float secondsToVanish = 0;       // where it has come down

  void Play(float distance = 0);  // it comes down over the tower by so much, and only then is gone
  void SuspendForLevelTransition() override;

 private:
  void OnCreated() override;

  bool wasPlayed_ = false;
  Vec3 place_, scale_ = {1, 1, 1};  // as the author has placed it
};

}  // namespace game
