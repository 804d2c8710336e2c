#pragma once
#include "base/Maths.h"
#include "base/Random.h"
#include "engine/input/Input.h"

namespace app {

// A finger of a driven run. Places are fractions of the screen, from the lower left. Its touches take the way of real
// ones, and count from the next frame on.
class Finger {
 public:
  explicit Finger(int number = 1) : number_(number) {}
  int Number() const { return number_; }
  void Press(base::Vec2 place);
  void MoveTo(base::Vec2 place);  // also when it is up: the next press decides where it lands
  void Release();
  bool IsDown() const { return isDown_; }
  base::Vec2 Place() const { return place_; }

 private:
  void Report(engine::Input::Touch touch) const;

  int number_;
  base::Vec2 place_ = {0.5f, 0.5f};
  bool isDown_ = false;
};

// Plays a level with the finger, as a person would: sees where the ball should fall, needs a moment, drags the view
// there, and misses a little.
class FingerPlayer {
 public:
  FingerPlayer(float reactionSeconds, float errorDegrees, int seed);
  void Look();                               // at the latest frame
  void Move(Finger& finger, float seconds);  // up to a sixtieth; several times during a long frame

 private:
  void Drag(Finger& finger, float longest);

  float reaction_, error_;
  base::Random random_;
  float wait_ = 0;  // seconds until it acts on what it saw
  float way_ = 0;   // still to drag, in screen widths
};

}  // namespace app
