#pragma once
#include "base/Maths.h"
#include "base/Random.h"
#include "engine/input/Input.h"

namespace app {

// A finger of a driven run. Places are fractions of the screen, from the lower left. Its touches pass through Input
// like real ones, and take effect from the next frame on.
class Finger {
 public:
  explicit Finger(int number = 1) : number_(number) {}
  int Number() const { return number_; }
  void Press(base::Vec2 place);
  void MoveTo(base::Vec2 place);  // while the finger is up, only Place() changes
  void Release();
  bool IsDown() const { return isDown_; }
  base::Vec2 Place() const { return place_; }

 private:
  void Report(engine::Input::Touch touch) const;

  int number_;
  base::Vec2 place_ = {0.5f, 0.5f};
  bool isDown_ = false;
};

// Plays a level with the finger like a person: sees which way the ball has to go, reacts after a moment, and drags the
// view by that angle, with a small error.
class FingerPlayer {
 public:
  FingerPlayer(float reactionSeconds, float errorDegrees, int seed);
  void Look();                               // looks at the latest frame
  void Move(Finger& finger, float seconds);  // at most 1/60 s; call it several times for a long frame

 private:
  void Drag(Finger& finger, float longest);

  float reaction_, error_;
  base::Random random_;
  float wait_ = 0;  // seconds until it reacts to what it saw
  float way_ = 0;   // remaining drag, in screen widths
};

}  // namespace app
