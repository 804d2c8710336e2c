#pragma once
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Races against three rivals, over several levels.
class RaceModeManager : public SingletonMB<RaceModeManager>, public SurvivesLevelChange {
 public:
  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::Race; }
};

}  // namespace game
