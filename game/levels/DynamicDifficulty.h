#pragma once
#include <optional>
#include <string>

namespace game {

// Makes levels easier or harder by how the last ones went.
class DynamicDifficulty {
 public:
  // For analytics; none while the feature is off.
  static std::optional<std::string> AnalyticsValue();
  // Once for each attempt, at its end. The ring index is that of the ring as it was built, or -1.
  static void Record(int levelNumber, bool win, float completion, int builtRingIndex);
};

}  // namespace game
