#pragma once
#include <string>

#include "game/Game.h"

namespace engine {
class Cutout;
}

namespace game {

// The face of the rival who has damaged a building, over it.
class AttackerCalloutFrame : public Component {
 public:
  Ref<Cutout> playerSpriteRenderer;
  void SetData(const std::string& picture, Vec3 position);  // without a picture it hides
};

}  // namespace game
