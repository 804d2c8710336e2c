#pragma once
#include <optional>
#include <vector>

#include "game/common/Game.h"
#include "game/common/config/LevelType.h"

namespace game {
struct LevelData;
struct LevelDataSettings;
struct RingData;

// Builds the rings of a level from its data, from the top down.
class LevelDataBuilder {
 public:
  struct Rings {
    std::vector<Ref<GameObject>> objects;
    float endY = 0;  // height at which the finish belongs, below the last ring
  };

  // Returns null and logs an error if the template is not a ring. The level is then built without this ring.
  static Ref<GameObject> CopyRing(const Template& ring, Transform& parent, const Pose& pose);
  static Rings BuildRings(const LevelData& level, const LevelDataSettings& settings, Transform& parent, float startY);
  // Call before building a level: BuildRings and all functions below depend on the type of the level.
  static void BuildFor(LevelType type) { type_ = type; }
  static float StartY();                    // height of the first ring
  static float Drop(const RingData& ring);  // distance from this ring to the next one
  static bool HasTreasure();  // true for mission and bonus levels, whose gems or coins hang in the gaps of the rings
  // These values come from the configuration. Levels with treasure keep their authored distances.
  static float OffsetFactor();             // factor for the distances between 10 and 30 units
  static std::optional<float> EvenDrop();  // the distance between all rings, or empty if each ring has its own
  // Returns the number of rings to build: `authored`, scaled by the configuration. If it is larger, the rings repeat.
  static int RingCount(std::size_t authored);

 private:
  inline static LevelType type_ = LevelType::NORMAL;
};

}  // namespace game
