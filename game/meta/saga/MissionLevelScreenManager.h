#pragma once
#include "base/Log.h"
#include "game/Game.h"

namespace game {

// What a mission level shows: its task, and the revive of its own.
class MissionLevelScreenManager : public Component {
 public:
  bool MissionReviveDone = false;
  void ShowMissionRevive() { NotBuilt("the revive of mission levels"); }
};

}  // namespace game
