// Allocations would make the fall stutter.
#include "Rounds.h"
#include "engine/platform/CountMemory.h"

namespace game {
namespace {

TEST_F(RoundTest, TheFallAllocatesHardlyAnyMemory) {
  Autoplay::isOn = true;
  Play();
  ASSERT_TRUE(RunUntil(30, [&] { return rounds->Count("CORE MODE lobby") > 0; }));
  Play();  // the first round allocates all memory
  rounds->records = false;
  Run(0.5);
  const int count = Disks().GetDiskCount();
  for (int i = 0; i < 4; ++i) {
    const float start = Disks().GetCurrentDiskDragValue();
    const long long before = Stopwatch::allocations;
    Run(0.5);
    const float passed = (Disks().GetCurrentDiskDragValue() - start) * static_cast<float>(count - 1);
    // A few for each disk, sound and token, and none in other frames.
    EXPECT_LT(static_cast<float>(Stopwatch::allocations - before), 6 * (1 + passed)) << i;
  }
}

}  // namespace
}  // namespace game
