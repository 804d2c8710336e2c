#pragma once
#include <optional>
#include <vector>

#include "game/Game.h"
#include "game/config/LevelType.h"

namespace game {
struct LevelData;
struct LevelDataSettings;
struct RingData;

// Builds the rings of a level from its data, from the top down.
class LevelDataBuilder {
 public:
  struct Rings {
    std::vector<Ref<GameObject>> objects;
    float endY = 0;  // the height below the last ring, where the finish goes
  };

  // None, and a line in the log, when the template is no ring: the level goes on without it.
  static Ref<GameObject> CopyRing(const Template& ring, Transform& parent, const Pose& pose);
  static Rings BuildRings(const LevelData& level, const LevelDataSettings& settings, Transform& parent, float startY);
  // Everything below follows the type of the level that is built. LevelManager calls this before it builds one.
  static void BuildFor(LevelType type) { type_ = type; }
  static float StartY();
  static float Drop(const RingData& ring);
  static bool HasTreasure();  // a mission or bonus level: its gems or coins hang in the gaps of its rings
  // As the configuration has them. Levels with treasure keep the distances of their author.
  static float OffsetFactor();                 // scales the usual distances
  static std::optional<float> EvenDrop();      // from each ring to the next, in place of their own distances
  static int RingCount(std::size_t authored);  // as the configuration scales it; the rings then repeat

 private:
  inline static LevelType type_ = LevelType::NORMAL;
};

}  // namespace game
