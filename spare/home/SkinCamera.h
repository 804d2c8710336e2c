#pragma once
#include "engine/scene/Transform.h"
#include "game/common/Game.h"

namespace game {

// Sets the camera's position for a shop that shows the ball in the world.
class SkinCamera : public Component {
 public:
  Vec3 casualUISkinShopCameraPosition = {0.75f, 1, 6.25f};

 private:
  void OnEnabled() override { Place().SetLocalPosition(casualUISkinShopCameraPosition); }
};

}  // namespace game
