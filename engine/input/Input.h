#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "base/Maths.h"

namespace engine {

// Where touches enter the game: from the window's events, or from a driven run. Pointer shows them to the game.
class Input {
 public:
  enum class Touch { Press, Move, Release, Cancel };
  // From the lower left; counts from the next frame on. Fingers differ by their numbers.
  static void Report(Touch touch, base::Vec2 pixel, std::int64_t finger = 0);
  static void ReportPinch(base::Vec2 center, base::Vec2 moved, float spread);  // see Pointer::Pinch
  static bool IsPinchAwaited();  // whether anybody looks for one; else two fingers are two touches

  struct Finger {  // see Pointer, too
    std::int64_t number = 0;
    base::Vec2 position;
    bool isHeld = false, wasPressed = false, wasReleased = false, wasCancelled = false;
    bool isOnUi = false;  // it came down there
  };
  static const Finger* OnUi();  // the last one that did, until the frame in which it goes up; else none

  static void ReportBackKey();
  static bool WasBackPressed();  // in this frame
  static bool TakeBackPress();   // the same, and nobody else hears of it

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

  // For the frame loop. Of several touches in one frame none is lost: each press and each release has its own frame,
  // and a press is seen where it happened, also when the finger has moved on.
  static void BeginFrame();
};

}  // namespace engine
