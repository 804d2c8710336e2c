#pragma once
#include <optional>
#include <string>

#include "base/Maths.h"

namespace engine {

// Where touches enter the game: from the window's events, or from a driven run. Pointer shows them to the game.
class Input {
 public:
  enum class Touch { Press, Move, Release, Cancel };
  static void Report(Touch touch, base::Vec2 pixel);  // from the lower left; counts from the next frame on
  static void ReportPinch(base::Vec2 center, base::Vec2 moved, float spread);  // see Pointer::Pinch
  static bool IsPinchAwaited();  // whether anybody looks for one; else a second finger means nothing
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

  // For the frame loop. Of several touches in one frame none is lost: a press and its release last a frame each.
  static void BeginFrame();
};

}  // namespace engine
