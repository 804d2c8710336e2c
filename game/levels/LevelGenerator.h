#pragma once
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Builds levels of authored rings into the tower.
class LevelGenerator : public SingletonMB<LevelGenerator> {
 public:
  bool useLevelMaker = false;
};

}  // namespace game
