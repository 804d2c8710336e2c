#pragma once
#include <optional>
#include <string>

namespace game {
struct LevelData;
struct LevelDataSettings;
struct LevelScriptableObject;

// Makes levels easier or harder by how the last ones went.
class DynamicDifficulty {
 public:
  // The level to build in place of this one: the same, or an edited copy. The level number counts from 1.
  static LevelData Apply(const LevelData& level, const LevelScriptableObject& source, int levelNumber,
                         const LevelDataSettings& settings);
  // For analytics; none while the feature is off.
  static std::optional<std::string> AnalyticsValue();
  // Once for each attempt, at its end. The ring index is that of the ring as it was built, or -1.
  static void Record(int levelNumber, bool win, float completion, int builtRingIndex);
};

}  // namespace game
