#pragma once
#include <cstdint>

#include "base/Maths.h"

namespace base {

// Random numbers. The same seed gives the same numbers. Copy a Random to keep its state.
class Random {
 public:
  explicit Random(std::int32_t seed);

  // The generator for the game's rules. The program seeds it differently at each start, a driven run with the seed of
  // its script.
  static Random& Shared();
  // The generator for what is only seen or heard, such as debris, so that more effects do not change how a run goes.
  static Random& OfDecoration();

  int Next();                            // 0 to 2147483646
  double Real();                         // 0 to below 1
  int Below(int end);                    // 0 to end - 1
  int Between(int first, int end);       // first to end - 1
  float Between(float low, float high);  // including both ends
  Vec3 InUnitSphere();
  Vec2 InUnitDisc();

 private:
  std::int32_t state_[58];
};

}  // namespace base
