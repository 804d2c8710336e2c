#pragma once
#include "base/Maths.h"

namespace game {

// Judges taps on a screen that has just appeared. A tap is hasty if the player meant it for the screen before: it comes
// sooner than the player can react to the new screen, or it repeats the last tap at the same place. This is the only
// class that decides so. TapGuard and RepeatedTaps ask it, and then let the screen ignore the tap.
class HastyTaps {
 public:
  struct Rules {
    double reaction = 0.4;  // seconds from the first picture of the screen to a tap elsewhere that is meant for it
    double series = 0.75;   // seconds between two taps of a series
    float nearby = 0.2f;    // widths of the screen between two taps at the same place
  };

  void Begin(const Rules& rules);  // call when the screen before begins to disappear
  void Appear();                   // call when the first picture of the new screen is drawn
  // Call once for each touch, in the frame in which it begins, until the function returns false. Further calls in this
  // frame return the same.
  bool IsHasty(base::Vec2 pixel);

 private:
  struct Tap {
    base::Vec2 pixel;
    double time = 0;
  };
  bool Judge(const Tap& tap) const;

  Rules rules_;
  Tap last_;          // the last touch before the change, or the last judged tap
  double shown_ = 0;  // time of the first picture; 0 during the change
  bool wasHasty_ = false;
};

}  // namespace game
