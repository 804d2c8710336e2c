#pragma once
#include <memory>

namespace game {
struct LevelGroupScriptableObject;
struct LevelScriptableObject;

// Builds a new random level each time a level of "LevelGroup_ClassicPools" or "LevelGroup_ClassicPoolsWalls" is played.
class ClassicPoolsRuntimeLevelRandomizer {
 public:
  // Returns null for all other groups, for a group that the configuration switches off, and after an error. Then the
  // authored level is played. `authored` defines colours and type, and may be null. `currentLevel` counts from 0.
  static std::unique_ptr<const LevelScriptableObject> TryCreate(const LevelGroupScriptableObject& group,
                                                                const LevelScriptableObject* authored,
                                                                int currentLevel);
};

}  // namespace game
