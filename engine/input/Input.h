#pragma once
#include <optional>
#include <string>

#include "engine/input/Fingers.h"

namespace engine {

// Receives touches and keys from the window or from a driven run. Game code reads touches from Pointer.
class Input {
 public:
  using Touch = Fingers::Touch;
  // `pixel` is from the lower left. `finger` tells the fingers apart. Takes effect in the next frame, or later if
  // several presses and releases wait.
  static void Report(Touch touch, base::Vec2 pixel, std::int64_t finger = 0);
  static void ReportPinch(base::Vec2 center, base::Vec2 moved, float spread);  // see Pointer::Pinch
  static bool IsPinchAwaited();  // true if code in the game asks for pinches; otherwise two fingers are two touches

  static const Fingers::Finger* OnUi();  // the finger that touches the interface, see Fingers::OnUi
  // Where a finger last touched the screen, and when, in Clock::ForegroundTime. The present touch counts, too.
  struct Contact {
    base::Vec2 pixel;
    double time = -1e9;  // long ago, if the screen was never touched
  };
  static const Contact& LastContact();
  static bool DoesOnUiMoveWorld();  // true if that finger also moves something in the world, see Pointer::AwaitDrag

  static void ReportBackKey();
  static bool WasBackPressed();  // in this frame
  // Like WasBackPressed, but hides the press from all later callers. A second press within 0.25 s is then ignored.
  static bool TakeBackPress();

  // Text from a keyboard: "\b" deletes the last letter, "\n" ends the text. Takes effect in the next frame.
  static void ReportText(const std::string& letters);
  static const std::string& Typed();  // the text of this frame

  // Letter keys pressed while no text is being entered. Always lower case.
  static void ReportKey(char letter);
  static bool WasKeyPressed(char letter);  // in this frame

  // How fast the device rotates about its x and y axes, in radians per second. Null without a gyroscope. Axes returns
  // the state of the arrow keys, from -1 to 1, which replace the gyroscope on a desktop.
  static void ReportRotationRate(base::Vec2 rate);
  static std::optional<base::Vec2> RotationRate();
  static void ReportAxes(base::Vec2 axes);
  static base::Vec2 Axes();

  // For the frame loop.
  static void BeginFrame();
};

}  // namespace engine
