#pragma once
#include "game/Game.h"

namespace game {

// Marks a gap of a ring. A coin can be placed at its first child.
class PlatformGap : public Component {
 public:
  Vec3 Pos() const;
};

}  // namespace game
