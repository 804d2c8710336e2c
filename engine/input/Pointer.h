#pragma once
#include "base/Maths.h"

namespace engine {

// The playing finger, or the mouse; see Fingers. The state stays the same during a whole frame. Positions are in pixels
// from the lower left.
class Pointer {
 public:
  static base::Vec2 Position();  // the last one, if the finger is up
  static bool WasPressed();      // in this frame
  static bool TookOver();        // true if a finger that was already down counts as pressed now: this is no tap
  static bool IsHeld();
  static bool WasReleased();   // in this frame
  static bool WasCancelled();  // released in this frame by the device, not by the player
  static bool IsOverUi();      // over an element of a canvas that takes touches

  // What two fingers, or the mouse wheel, did in this frame. A pinch cancels all touches.
  struct Pinch {
    base::Vec2 center;
    base::Vec2 moved;
    float spread = 1;  // factor of the fingers' distance
  };
  static Pinch Pinched();
};

}  // namespace engine
