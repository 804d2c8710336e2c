#pragma once
#include <deque>
#include <string>
#include <vector>

#include "game/levels/LevelDataAsset.h"
#include "game/levels/LevelGroupScriptableObject.h"
#include "game/levels/LevelScriptableObject.h"

namespace game {

// Reads the levels of assets/levels. A group is a file that lists its levels in order. The levels are in a folder of
// the same name, or in the folder that the file names. The group "towers" names a text file instead, with a line for
// each level.
class LevelLibrary {
 public:
  // Reads the group at the first call. Leaves out levels that cannot be read.
  static const LevelGroupScriptableObject& Group(const std::string& name);
  // Returns the data of all levels read so far. Levels whose files have no `rings`, and levels of "towers", have no
  // data.
  static std::vector<const LevelDataAsset*> Data();
};

}  // namespace game
