// What takes memory would make the fall stutter.
#include "Rounds.h"
#include "engine/platform/CountMemory.h"

namespace game {
namespace {

TEST_F(RoundTest, TheFallTakesNoMemory) {
  Autoplay::isOn = true;
  Play();
  ASSERT_TRUE(RunUntil(30, [&] { return rounds->Count("CORE MODE lobby") > 0; }));
  Play();  // the first round has made room for everything
  rounds->records = false;
  Run(0.5);
  const int count = Disks().GetDiskCount();
  const float start = Disks().GetCurrentDiskDragValue();
  const long long before = Stopwatch::allocations;
  Run(1);
  const float passed = (Disks().GetCurrentDiskDragValue() - start) * static_cast<float>(count - 1);
  EXPECT_GT(passed, 1);
  // Some for each disk, sound and reward, none in other frames.
  EXPECT_LT(static_cast<float>(Stopwatch::allocations - before), 6 * (1 + passed));
}

}  // namespace
}  // namespace game
