#pragma once
#include "base/Maths.h"

namespace engine {

// The finger that plays, or the mouse: see Fingers. The same during a whole frame; positions in pixels from the lower
// left.
class Pointer {
 public:
  static base::Vec2 Position();  // where it was last, when it is up
  static bool WasPressed();      // in this frame
  static bool TookOver();        // the same, by a finger that was down already: it wants no tap
  static bool IsHeld();
  static bool WasReleased();   // in this frame
  static bool WasCancelled();  // released in this frame by the device, not by the player
  static bool IsOverUi();      // over something on a canvas that takes touches

  // What two fingers, or the wheel of a mouse, have done in this frame. They end all touches.
  struct Pinch {
    base::Vec2 center;
    base::Vec2 moved;
    float spread = 1;  // so many times further apart
  };
  static Pinch Pinched();
};

}  // namespace engine
