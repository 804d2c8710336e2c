#pragma once
#include <vector>

#include "game/levels/LevelData.h"
#include "game/levels/LevelRequest.h"

namespace game {
struct LevelScriptableObject;

// Level data that counts in place of a level's own rings.
struct LevelDataAsset {
  const LevelScriptableObject* source = nullptr;
  LevelRequest request;  // what the data was made from
  LevelData level;
  std::vector<int> lockedRings;  // that stay when the level is made again
};

}  // namespace game
