#pragma once
#include "game/Game.h"

namespace game {

// An arc segment of a ring.
class PlatformMesh : public Component {
 public:
  float angle = 90;  // its width in degrees
};

}  // namespace game
