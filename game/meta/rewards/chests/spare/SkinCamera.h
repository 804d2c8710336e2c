#pragma once
#include "engine/scene/Transform.h"
#include "game/Game.h"

namespace game {

// Puts the camera of a shop that shows its ball in the world where it sees it.
class SkinCamera : public Component {
 public:
  Vec3 casualUISkinShopCameraPosition = {0.75f, 1, 6.25f};

 private:
  void OnEnabled() override { Place().SetLocalPosition(casualUISkinShopCameraPosition); }
};

}  // namespace game
