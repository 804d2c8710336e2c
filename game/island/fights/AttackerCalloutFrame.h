#pragma once
#include <string>

#include "game/common/Game.h"

namespace engine {
class Cutout;
}

namespace game {

// Shows the picture of the rival that has damaged a building, above this building.
class AttackerCalloutFrame : public Component {
 public:
  Ref<Cutout> playerSpriteRenderer;
  // `position`: where the picture stands, not the building. An empty `picture` hides it.
  void SetData(const std::string& picture, Vec3 position);
};

}  // namespace game
