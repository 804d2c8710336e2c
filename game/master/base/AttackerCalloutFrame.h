#pragma once
#include <string>

#include "game/Game.h"

namespace engine {
class Cutout;
}

namespace game {

// Shows the picture of the rival that has damaged a building, above this building.
class AttackerCalloutFrame : public Component {
 public:
  Ref<Cutout> playerSpriteRenderer;
  void SetData(const std::string& picture, Vec3 position);  // hidden if `picture` is empty
};

}  // namespace game
