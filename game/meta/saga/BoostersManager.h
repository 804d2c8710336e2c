#pragma once
#include <string>

#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"
#include "game/kits/SingletonMB.h"

namespace game {

// The boosters that are chosen before a level.
class BoostersManager : public SingletonMB<BoostersManager>, public SurvivesLevelChange {
 public:
  std::string powerUpUsed;  // in this level; empty when none was
  void CloseBoosterMobView() {}

  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::Boosters; }
  void PrepareForNewLevel() override { powerUpUsed.clear(); }
};

}  // namespace game
