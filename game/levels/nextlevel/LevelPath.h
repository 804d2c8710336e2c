#pragma once
#include <vector>

#include "game/common/config/LevelType.h"

namespace game {
struct LevelGroupScriptableObject;
struct LevelScriptableObject;

// Tells which level is played at a place of the path, such as the level that follows the last hand-made one. The tuning
// names a group of levels for each part of the path.
class LevelPath {
 public:
  using Groups = std::vector<const LevelGroupScriptableObject*>;
  struct Place {
    LevelType type = LevelType::NORMAL;
    int group = 0;
    bool isSound = true;  // false if one of the groups that were checked does not have the level
  };
  // `index`: the place on the path, from 0. `usualGroup`: the group for places that the tuning does not name.
  static Place ResolveLevel(const Groups& groups, int usualGroup, int index);

  // Returns null if the group does not exist or is empty.
  static const LevelGroupScriptableObject* GroupAt(const Groups& groups, int index);
  // Returns null if `group` is null or `index` is negative. After its last level, a group begins again.
  static const LevelScriptableObject* LevelAt(const LevelGroupScriptableObject* group, int index);
};

}  // namespace game
