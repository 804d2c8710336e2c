#include <gtest/gtest.h>

#include <cmath>

#include "app/FramePace.h"
#include "base/Random.h"
#include "engine/platform/Window.h"

namespace {
// A screen that reports `rate` pictures per second, and really shows `real`. `holdsUp`: blocks the game until a picture
// is shown, as most do. `wanted`: refreshes for each picture.
struct Screen {
  double rate, real;
  bool holdsUp;
  int wanted;
};

TEST(FramePaceTest, EachPictureIsShownForTheSameNumberOfRefreshes) {
  for (const Screen& screen : {Screen{60, 59.94, true, 1},
                               {90, 90.1, true, 1},
                               {90, 89.9, true, 1},
                               {120, 119.88, true, 2},
                               {144, 144.05, true, 2},
                               {165, 165, true, 2},
                               {120, 120, false, 2},
                               {60, 60, false, 1}}) {
    const double time = engine::Window::PictureTimeAt(screen.rate);
    EXPECT_NEAR(time * screen.rate, screen.wanted, 1e-9) << screen.rate;
    app::FramePace pace;
    base::Random random(1);
    const int frames = 3000;
    double begun = 0.3 / screen.real, lastShown = 0;
    int uneven = 0;
    for (int i = 0; i < frames; ++i) {
      const double drawn = begun + random.Between(0.002f, 0.004f);
      double shown = std::ceil(drawn * screen.real);  // in refreshes
      if (screen.holdsUp) shown = std::max(shown, lastShown + screen.wanted);
      if (i > 10 && shown - lastShown != screen.wanted) ++uneven;
      lastShown = shown;
      const double now = screen.holdsUp ? shown / screen.real + random.Between(0.0f, 0.0003f) : drawn;
      begun = pace.NextFrame(now, time);
    }
    EXPECT_EQ(uneven, 0) << screen.real;
  }
}
}  // namespace
