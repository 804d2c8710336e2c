#include "app/FramePace.h"

namespace app {

double FramePace::NextFrame(double now, double pictureTime) {
  const double due = begun_ + pictureTime;
  // The screen itself has mostly held up the frame for this long, give or take a little. A further wait would miss its
  // next picture.
  const bool isDue = now > due - pictureTime / 8;
  return begun_ = isDue ? now : due;
}

}  // namespace app
