#pragma once
#include "game/Game.h"

namespace game {

// Marks a gap of a ring. Its first child stands where a coin can lie.
class PlatformGap : public Component {
 public:
  Vec3 Pos() const;
};

}  // namespace game
