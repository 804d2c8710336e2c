#pragma once
#include "game/common/Game.h"

namespace game {

// The points of a skin to which the ball's effects are attached. Place it on the skin's object.
class PlayerEffectAnchors : public Component {
 public:
  Ref<Transform> visual, trail;  // null: the skin's object for `visual`, the ball for `trail`
};

}  // namespace game
