#pragma once
#include "game/Game.h"

namespace game {

enum class ESagaMapObjectState { Selected = 0, Locked = 1, Unlocked = 2 };

// Shows on the top of a level object how the player stands with it.
class BaseSagaMapLevelObjectTopChanger : public Component {
 public:
  virtual void ChangeTop(ESagaMapObjectState state) = 0;
  virtual void Press() {}  // the ball has landed on it
};

}  // namespace game
