#pragma once
#include "game/common/Game.h"

namespace game {

// Slows down the game for a moment, then restores the normal time scale: the one from before Start. If other code has
// changed the time scale meanwhile, as a pause does, the slow motion ends without touching it. When that code later
// sets the slow time scale again, Update replaces it by the normal one.
class SlowMotion {
 public:
  // Begins after `delay` and ends after another `longest`, both in seconds of real time. A factor of 1 or more does
  // nothing, 0 stops the game.
  void Start(Component& owner, float factor, float delay, float longest);
  // What happens after End if other code has changed the time scale. Keep: Update still restores the normal time scale
  // later. Forget: it does not.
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
