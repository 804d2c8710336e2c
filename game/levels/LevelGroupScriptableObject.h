#pragma once
#include <string>
#include <vector>

namespace game {
struct LevelScriptableObject;

// Levels in the order in which they are played. After the last level, the first level comes again.
struct LevelGroupScriptableObject {
  std::string name;
  std::string folderName;
  std::vector<const LevelScriptableObject*> levels;

  const LevelScriptableObject* GetLevelByIndex(int index) const;  // null if the group is empty or `index` is negative
  int GetLevelsCount() const { return static_cast<int>(levels.size()); }
  void AddLevel(const LevelScriptableObject& level) { levels.push_back(&level); }
};

}  // namespace game
