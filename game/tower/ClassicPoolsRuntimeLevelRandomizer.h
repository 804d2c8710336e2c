#pragma once
#include <memory>

namespace game {
struct LevelGroupScriptableObject;
struct LevelScriptableObject;

// Shuffles the levels of the classic groups each time they are played.
class ClassicPoolsRuntimeLevelRandomizer {
 public:
  // Returns null for all other groups and after an error; then the authored level is played. `authored` defines colours
  // and type, and may be null.
  static std::unique_ptr<const LevelScriptableObject> TryCreate(const LevelGroupScriptableObject& group,
                                                                const LevelScriptableObject* authored,
                                                                int currentLevel);
};

}  // namespace game
