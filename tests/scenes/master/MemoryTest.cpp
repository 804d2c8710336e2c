// What takes memory would make the fall stutter.
#include <algorithm>
#include <cmath>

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
  float excess = INFINITY;       // beyond some for each disk and sound
  for (int i = 0; i < 4; ++i) {  // a token is stored as it is won, but not in each half second
    const float start = Disks().GetCurrentDiskDragValue();
    const long long before = Stopwatch::allocations;
    Run(0.5);
    const float passed = (Disks().GetCurrentDiskDragValue() - start) * static_cast<float>(count - 1);
    if (passed > 0.5f)
      excess = std::min(excess, static_cast<float>(Stopwatch::allocations - before) - 6 * (1 + passed));
  }
  EXPECT_LT(excess, 0);
}

}  // namespace
}  // namespace game
