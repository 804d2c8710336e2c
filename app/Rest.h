#pragma once

namespace app {

// Reduces the pictures per second while the player does not touch the screen and nothing happens on it: first to a
// third, later to one per second. At one per second, game time and real time stand still, but countdowns continue. A
// touch ends the rest, and so does any new movement, such as a popup closed by the back key.
class Rest {
 public:
  enum class Kind { None, Slow, Still };
  Kind AfterFrame();  // how to rest until the next frame
  void End();         // call it when the player returns from another app

 private:
  Kind kind_ = Kind::None;
  double touched_ = 0;
  int tweens_ = 0;  // Tweens::Begun after the latest frame
};

}  // namespace app
