#pragma once
#include "game/common/Game.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {

// Reports to analytics how far a new player gets in the first levels.
class FTUEManager : public Component, public SurvivesLevelChange {
 public:
  static int currentLvl();  // the first level is 1
  static bool IsActive();   // true in one of the first levels
  void OnLoadLevel();       // called when a level is ready for the first touch
  void OnBreakPlatform();
  void CompleteLevelPreparation() override { OnLoadLevel(); }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace game
