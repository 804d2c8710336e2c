#pragma once
#include "game/common/Game.h"

namespace game {

// Holds references to the backgrounds of a level.
class BgRefs : public Component {
 public:
  Ref<GameObject> GameBG, EventGameBG;
};

}  // namespace game
