#include "game/levels/rings/PlatformGap.h"

#include "engine/scene/Transform.h"

namespace game {

Vec3 PlatformGap::Pos() const {
  const auto& children = Place().Children();
  return children.empty() ? Place().Position() : children.front()->Position();
}

}  // namespace game
