#pragma once
#include "game/Game.h"

namespace game {

// Where others find the backgrounds of a level.
class BgRefs : public Component {
 public:
  Ref<GameObject> GameBG, EventGameBG;
};

}  // namespace game
