#pragma once
#include "game/Game.h"

namespace game {

// On the mesh of a skin: where effects hang on it.
class PlayerEffectAnchors : public Component {
 public:
  Ref<Transform> visual, trail;  // either may be none
};

}  // namespace game
