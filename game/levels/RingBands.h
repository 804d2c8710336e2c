#pragma once
#include <array>
#include <optional>

namespace game {
struct TowerConfig;

// The four bands of ready-made rings, from easy to hard. Levels of the older kind draw their rings from them.
struct RingBands {
  static constexpr int Count = 4;
  static constexpr int LastLevel = 90;  // last level on the tower's difficulty curve; later levels are equally hard
  struct Rings {
    int begin = 0, easy = 0, mid = 0, hard = 0;
    int Total() const { return begin + easy + mid + hard; }
    int Of(int band) const { return std::array{begin, easy, mid, hard}.at(static_cast<std::size_t>(band)); }
  };

  // Returns empty if the curve does not reach this level.
  static std::optional<Rings> RingsOfLevel(const TowerConfig& curve, int level);
  static int Draw(int band);              // usually returns `band`, sometimes an easier band
  static float TurnAfter(int band);       // returns a random turn to the next ring, in either direction
  static float Turn(int least, int end);  // returns a random turn of at least `least` and below `end` degrees
};

}  // namespace game
