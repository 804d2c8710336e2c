#pragma once

namespace app {

// Makes frames follow each other evenly. Times are in seconds, of any clock that does not jump.
class FramePace {
 public:
  // Call after each frame. Returns when the next one should begin: `now`, or later. `pictureTime` is how long each
  // picture should stay on the screen.
  double NextFrame(double now, double pictureTime);

 private:
  double begun_ = 0;  // the present frame
};

}  // namespace app
