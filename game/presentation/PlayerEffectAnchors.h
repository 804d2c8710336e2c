#pragma once
#include "game/Game.h"

namespace game {

// Placed on the mesh of a skin: the points where effects are attached.
class PlayerEffectAnchors : public Component {
 public:
  Ref<Transform> visual, trail;  // either may be null
};

}  // namespace game
