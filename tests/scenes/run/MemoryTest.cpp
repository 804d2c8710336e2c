// Allocations would make a running level stutter.
#include "Level.h"
#include "engine/platform/CountMemory.h"

namespace game {
namespace {

TEST_F(LevelTest, BreakingRingsAllocatesNoMemory) {
  Run(0.1);
  Ball().StopBall();
  const auto breakRing = [](std::size_t index) {
    Ball().ForceDestroyVisual(*Base::Instance()->platforms[index], nullptr);
    Run(0.2);
  };
  const auto breakFour = [&](std::size_t first) {
    for (std::size_t ring = first; ring < first + 4; ++ring) breakRing(ring);
    Run(2);
  };
  breakFour(0);  // allocates the memory for the same number of breaks
  const long long before = Stopwatch::allocations;
  breakFour(4);
  EXPECT_LT(Stopwatch::allocations - before, 4) << "only the scene may need memory for more objects";
}

}  // namespace
}  // namespace game
