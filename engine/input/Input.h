#pragma once
#include <optional>
#include <string>

#include "engine/input/Fingers.h"

namespace engine {

// Where touches enter the game: from the window's events, or from a driven run. Pointer shows them to the game.
class Input {
 public:
  using Touch = Fingers::Touch;
  // From the lower left; counts from the next frame on. Fingers differ by their numbers.
  static void Report(Touch touch, base::Vec2 pixel, std::int64_t finger = 0);
  static void ReportPinch(base::Vec2 center, base::Vec2 moved, float spread);  // see Pointer::Pinch
  static bool IsPinchAwaited();  // whether anybody looks for one; else two fingers are two touches

  static const Fingers::Finger* OnUi();  // see Fingers

  static void ReportBackKey();
  static bool WasBackPressed();  // in this frame
  // The same, and nobody else hears of it, nor of a second press right after it: the player means the same by both.
  static bool TakeBackPress();

  // What was written on a keyboard: "\b" takes the last letter back, "\n" ends the text. Counts from the next frame on.
  static void ReportText(const std::string& letters);
  static const std::string& Typed();  // in this frame

  // Letters on a keyboard while nothing is written, always small ones.
  static void ReportKey(char letter);
  static bool WasKeyPressed(char letter);  // in this frame

  // How fast the device is turned, about its x and y axes, in radians a second: from its gyroscope, when it has one.
  // The arrow keys say as much from -1 to 1.
  static void ReportRotationRate(base::Vec2 rate);
  static std::optional<base::Vec2> RotationRate();
  static void ReportAxes(base::Vec2 axes);
  static base::Vec2 Axes();

  // For the frame loop.
  static void BeginFrame();
};

}  // namespace engine
