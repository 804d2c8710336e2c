#pragma once
#include <deque>
#include <string>
#include <vector>

#include "game/levels/LevelDataAsset.h"
#include "game/levels/LevelGroupScriptableObject.h"
#include "game/levels/LevelScriptableObject.h"

namespace game {

// The levels that authors wrote, from assets/levels. A group is a file with the names of its levels in their order, and
// a folder of that name, or the one that it names, holds them.
class LevelLibrary {
 public:
  static const LevelGroupScriptableObject& Group(const std::string& name);  // read once; without what cannot be read
  static std::vector<const LevelDataAsset*> Data();                         // of all levels read so far
};

}  // namespace game
