#pragma once
#include <array>
#include <optional>

namespace game {
struct TowerConfig;

// The four bands of ready-made rings, from easy to hard, from which classic levels choose their rings at random.
struct RingBands {
  static constexpr int Count = 4;
  static constexpr int LastLevel = 90;  // last index of the tower's difficulty curve; later levels are equally hard
  struct Rings {
    int begin = 0, easy = 0, mid = 0, hard = 0;
    int Total() const { return begin + easy + mid + hard; }
    int Of(int band) const { return std::array{begin, easy, mid, hard}.at(static_cast<std::size_t>(band)); }
  };

  // Returns how many rings of each band a level has. Call it with LastLevel for later levels. Empty if `curve` is too
  // short.
  static std::optional<Rings> RingsOfLevel(const TowerConfig& curve, int level);
  static int Draw(int band);         // usually returns `band`, sometimes an easier band
  static float TurnAfter(int band);  // returns a random turn to the next ring, in either direction
  // Returns a random turn of `least` to below `end` degrees, in either direction.
  static float Turn(int least, int end);
};

}  // namespace game
