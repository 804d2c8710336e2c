#pragma once

namespace app {

// How the game rests while nobody touches a screen on which nothing happens: first it draws a third as many pictures,
// and after a while the last one stands still. Time does so with it, and only what counts seconds goes on. A touch ends
// it, and so does whatever begins to move meanwhile, as a popup that the back key closes.
class Rest {
 public:
  enum class Kind { None, Slow, Still };
  Kind AfterFrame();  // until the next one

 private:
  Kind kind_ = Kind::None;
  double touched_ = 0;
  int tweens_ = 0;  // that had begun
};

}  // namespace app
