#pragma once
#include "game/Game.h"

namespace game {

// The points of a skin where effects are attached. Place it on the mesh of the skin.
class PlayerEffectAnchors : public Component {
 public:
  Ref<Transform> visual, trail;  // either may be null
};

}  // namespace game
