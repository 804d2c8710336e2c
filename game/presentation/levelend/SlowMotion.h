#pragma once
#include "game/Game.h"

namespace game {

// Slows down the game for a moment, then restores the earlier time scale. If other code, such as a pause, has changed
// the time scale in the meantime, its value stays. When that code later returns to the slow time scale, Update restores
// the earlier one.
class SlowMotion {
 public:
  // All times are real time. A factor of 1 or more does nothing, 0 stops the game.
  void Start(Component& owner, float factor, float delay, float longest);
  // What End does if other code has changed the time scale. Keep: Update can still restore the earlier one. Forget: it
  // is never restored.
  enum class Rest { Keep, Forget };
  void End(Rest rest);
  void Update();  // call in each frame

 private:
  Routine Run(float factor, float delay, float longest);
  bool IsMine() const;
  void GiveBack();

  RoutineHandle routine_;
  bool owned_ = false;
  float prior_ = 1;     // time scale before the slow motion
  float written_ = -1;  // time scale that this object has set; below 0: there is nothing to restore
};

}  // namespace game
