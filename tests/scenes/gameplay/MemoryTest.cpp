// What takes memory would make a running level stutter.
#include "Level.h"
#include "engine/platform/CountMemory.h"

namespace game {
namespace {

TEST_F(LevelTest, RingsBreakWithoutTakingMemory) {
  Run(0.1);
  Ball().StopBall();
  const auto breakRing = [](std::size_t index) {
    Ball().ForceDestroyVisual(*Base::Instance()->platforms[index], nullptr);
    Run(0.2);
  };
  breakRing(0);
  Run(2);
  const long long before = Stopwatch::allocations;
  for (std::size_t ring = 1; ring < 6; ++ring) breakRing(ring);
  Run(2);
  EXPECT_LT(Stopwatch::allocations - before, 4) << "the scene may need room for more objects";
}

}  // namespace
}  // namespace game
