#pragma once
#include <string>

#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// The boosters that are chosen before a level.
class BoostersManager : public SingletonMB<BoostersManager> {
 public:
  std::string powerUpUsed;  // in this level; empty when none was
  void ResetForNewLevel() { powerUpUsed.clear(); }
};

}  // namespace game
