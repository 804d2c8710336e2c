#pragma once
#include <deque>
#include <string>
#include <vector>

#include "game/levels/LevelDataAsset.h"
#include "game/levels/LevelGroupScriptableObject.h"
#include "game/levels/LevelScriptableObject.h"

namespace game {

// The authored levels of assets/levels. A group is a file that lists its levels in order. The levels are in a folder of
// the same name, or in the folder that the file names.
class LevelLibrary {
 public:
  // Reads the group once; leaves out unreadable levels.
  static const LevelGroupScriptableObject& Group(const std::string& name);
  static std::vector<const LevelDataAsset*> Data();  // of all levels read so far
};

}  // namespace game
