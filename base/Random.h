#pragma once
#include <cstdint>

#include "base/Maths.h"

namespace base {

// Random numbers that repeat for the same seed. Copy one to remember its state.
class Random {
 public:
  explicit Random(std::int32_t seed);

  // What the game draws from when nothing has to repeat on its own. The program begins it with another seed each time,
  // the driver with that of its script.
  static Random& Shared();
  // For what is only seen or heard, such as debris: more of it never changes how a run goes.
  static Random& OfDecoration();

  int Next();                            // 0 to 2147483646
  double Real();                         // 0 to below 1
  int Below(int end);                    // 0 to end - 1
  int Between(int first, int end);       // first to end - 1
  float Between(float low, float high);  // both ends possible
  Vec3 InUnitSphere();
  Vec2 InUnitDisc();

 private:
  std::int32_t state_[58];
};

}  // namespace base
