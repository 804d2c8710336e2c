#pragma once
#include "game/Game.h"

namespace game {

// Slows down the game for a moment. If other code changes the time scale in the meantime, its value stays. The earlier
// time scale is restored only if the slow one is current again.
class SlowMotion {
 public:
  // All times are real time. A factor of 1 or more does nothing, 0 stops the game.
  void Start(Component& owner, float factor, float delay, float longest);
  // Keep: if other code has changed the time scale, restore the earlier one later; Forget: never restore it.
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
