#pragma once
#include <memory>

namespace game {
struct LevelGroupScriptableObject;
struct LevelScriptableObject;

// Mixes the levels of the classic groups anew whenever they are played.
class ClassicPoolsRuntimeLevelRandomizer {
 public:
  // None for all other groups, and when it cannot: then the authored level is played. That one gives the colours and
  // the type, and may be null.
  static std::unique_ptr<const LevelScriptableObject> TryCreate(const LevelGroupScriptableObject& group,
                                                                const LevelScriptableObject* authored,
                                                                int currentLevel);
};

}  // namespace game
