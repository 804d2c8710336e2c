#pragma once
#include <string>

#include "game/Game.h"

namespace engine {
class Cutout;
}

namespace game {

// The picture of the rival who has damaged a building, shown over it.
class AttackerCalloutFrame : public Component {
 public:
  Ref<Cutout> playerSpriteRenderer;
  void SetData(const std::string& picture, Vec3 position);  // hidden if `picture` is empty
};

}  // namespace game
