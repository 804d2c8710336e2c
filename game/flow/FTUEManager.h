#pragma once
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"

namespace game {

// Tells analytics how far a new player gets in the first levels.
class FTUEManager : public Component, public SurvivesLevelChange {
 public:
  void OnLoadLevel();  // a level waits for the first touch; once for each
  void CompleteLevelPreparation() override { OnLoadLevel(); }

 protected:
  void OnStart() override;

 private:
  void OnBreakPlatform();
};

}  // namespace game
