#pragma once

namespace app {

// Spaces frames evenly. Times are in seconds, from any clock that does not jump.
class FramePace {
 public:
  // Call after each frame. Returns the time at which the next frame should begin: `now` or later. `pictureTime` is
  // how long each picture should stay on the screen.
  double NextFrame(double now, double pictureTime);

 private:
  double begun_ = 0;  // the latest result of NextFrame
};

}  // namespace app
