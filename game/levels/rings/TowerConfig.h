#pragma once
#include <vector>

#include "engine/scene/Template.h"
#include "game/common/Game.h"

namespace game {

// The ready-made rings from which Base::CreateLevel builds classic levels, in four bands of difficulty. The counts have
// one entry for each of the first 91 levels. Each entry is three times the number of rings.
struct TowerConfig {
  Template reviveBlockPrefab;
  Template finishPrefab;
  std::vector<Template> begin, easy, mid, hard;
  std::vector<Template> beginAddnew, easyAddnew, midAddnew, hardAddnew;  // added to the bands from the third level on
  std::vector<int> beginCount, easyCount, midCount, hardCount;
  float gameStartOnMovementMargin = 25;
  Template BonusEnd30Platforms, BonusEndRace, BonusEndRaceWithoutMults;
};

}  // namespace game
