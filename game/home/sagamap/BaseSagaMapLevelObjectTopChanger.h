#pragma once
#include "game/common/Game.h"

namespace game {

enum class ESagaMapObjectState { Selected = 0, Locked = 1, Unlocked = 2 };

// Shows the state of a level on its top.
class BaseSagaMapLevelObjectTopChanger : public Component {
 public:
  virtual void ChangeTop(ESagaMapObjectState state) = 0;
  virtual void Press() {}  // call when the ball has landed on the level
};

}  // namespace game
