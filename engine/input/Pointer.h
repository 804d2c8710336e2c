#pragma once
#include "base/Maths.h"

namespace engine {

// The playing finger, or the mouse; see Fingers. The state stays the same during a whole frame. Positions are in pixels
// from the lower left.
class Pointer {
 public:
  static base::Vec2 Position();  // the last one, if the finger is up
  static bool WasPressed();      // in this frame
  // True in the frame in which a finger that was already down becomes the playing finger. WasPressed is then also true,
  // but the player has not tapped.
  static bool TookOver();
  static bool IsHeld();
  static bool WasReleased();   // in this frame
  static bool WasCancelled();  // released in this frame by the device, not by the player
  static bool IsOverUi();      // true if an element that takes touches is now at Position
  // Call it in every frame in which this finger also moves something in the world if it came down on a button, as when
  // it turns the tower. Such a drag does not press the button.
  static void AwaitDrag();

  // What two fingers, or the mouse wheel, did in this frame. A pinch cancels all touches. Call Pinched in every frame
  // in which the player may pinch: without these calls, two fingers are two touches.
  struct Pinch {
    base::Vec2 center;
    base::Vec2 moved;
    float spread = 1;  // factor of the fingers' distance
  };
  static Pinch Pinched();
};

}  // namespace engine
