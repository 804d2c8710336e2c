#include "app/FramePace.h"

namespace app {

double FramePace::NextFrame(double now, double pictureTime) {
  const double due = begun_ + pictureTime;
  // In most cases the screen itself has blocked the frame for about this long. Waiting longer would miss its next
  // refresh.
  const bool isDue = now > due - pictureTime / 8;
  return begun_ = isDue ? now : due;
}

}  // namespace app
