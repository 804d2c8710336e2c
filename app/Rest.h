#pragma once

namespace app {

// How the game rests while nobody touches a screen on which nothing happens. First it draws a third as many pictures,
// and after a while one a second. Time stands still then, but countdowns go on. A touch ends the rest, and so does
// whatever begins to move meanwhile, such as a popup that the back key closes.
class Rest {
 public:
  enum class Kind { None, Slow, Still };
  Kind AfterFrame();  // until the next one
  void End();         // the player is back from another app

 private:
  Kind kind_ = Kind::None;
  double touched_ = 0;
  int tweens_ = 0;  // that had begun
};

}  // namespace app
