#pragma once
#include "game/common/Game.h"

namespace game {

// Covers the screen with a transparent layer in the `_MidColor` of a material, if the configuration has fog.
class FakeFogCanvas : public Component {
 public:
  Ref<Picture> image;
  Ref<Material> referenceMaterial;
  float alpha = 0.5f;

 protected:
  void OnCreated() override;
  void OnLateFrame() override;
};

}  // namespace game
