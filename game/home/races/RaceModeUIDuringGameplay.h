#pragma once
#include "game/common/Game.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {

// The race bar in gameplay. Visible until the level ends, or only until it starts if configured.
class RaceModeUIDuringGameplay : public Component, public SurvivesLevelChange {
 public:
  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::Race; }
  void PrepareForNewLevel() override;
  void LevelWon() override;

 private:
  void OnCreated() override { isThere_ = true; }
  void OnStart() override;
  void LevelStart();  // shows or hides the bar, as configured; also called after a revive
  void LevelOver();

  bool isThere_ = false;  // false: placed inactive in the scene, and never shown
};

}  // namespace game
