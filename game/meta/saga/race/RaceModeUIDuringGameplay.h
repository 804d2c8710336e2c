#pragma once
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"

namespace game {

// Holds the race bar of the gameplay scene: there until the level ends, or only until it starts when the configuration
// says so.
class RaceModeUIDuringGameplay : public Component, public SurvivesLevelChange {
 public:
  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::Race; }
  void PrepareForNewLevel() override;

 private:
  void OnCreated() override { isThere_ = true; }
  void OnStart() override;
  void LevelStart();  // also when it goes on after a revive
  void LevelWon();
  void LevelOver();

  bool isThere_ = false;  // one that its author hides stays so
};

}  // namespace game
