#pragma once
#include "game/common/Game.h"

namespace game {

// Marks a gap of a ring.
class PlatformGap : public Component {
 public:
  Vec3 Pos() const;  // the place for a coin: that of the first child, or of the object if it has no children
};

}  // namespace game
