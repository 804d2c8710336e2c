#include "app/FramePace.h"

namespace app {

double FramePace::NextFrame(double now, double pictureTime) {
  const double due = begun_ + pictureTime;
  // In most cases the screen itself has blocked the program until about this moment. Waiting longer would miss the
  // screen's next refresh.
  const bool isDue = now > due - pictureTime / 8;
  return begun_ = isDue ? now : due;
}

}  // namespace app
