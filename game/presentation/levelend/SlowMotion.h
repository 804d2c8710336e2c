#pragma once
#include "game/Game.h"

namespace game {

// Slows the game down for a moment. Others may change the time scale meanwhile: then theirs holds, and it is given back
// only if it is the slow one again.
class SlowMotion {
 public:
  // In real time. A factor of 1 or more does nothing, 0 lets the game stand still.
  void Start(Component& owner, float factor, float delay, float longest);
  enum class Rest { Keep, Forget };  // what is to be given back later, when somebody else has the time scale now
  void End(Rest rest);
  void Update();  // in every frame

 private:
  Routine Run(float factor, float delay, float longest);
  bool IsMine() const;
  void GiveBack();

  RoutineHandle routine_;
  bool owned_ = false;
  float prior_ = 1;     // what it found
  float written_ = -1;  // what it has set; below 0: nothing to give back
};

}  // namespace game
