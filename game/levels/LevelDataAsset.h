#pragma once
#include <vector>

#include "game/levels/LevelData.h"
#include "game/levels/making/LevelRequest.h"

namespace game {
struct LevelScriptableObject;

// Level data that replaces a level's own rings.
struct LevelDataAsset {
  const LevelScriptableObject* source = nullptr;
  LevelRequest request;  // what the data was made from
  LevelData level;
  std::vector<int> lockedRings;  // rings that stay when the level is generated again
};

}  // namespace game
