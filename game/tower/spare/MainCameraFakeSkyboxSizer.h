#pragma once
#include "game/Game.h"

namespace game {

// Makes a flat picture of the sky as large as what the main camera sees of its plane.
class MainCameraFakeSkyboxSizer : public Component {
 public:
  float baseScale = 1;
  float sizeOffset = 1;

 protected:
  void OnStart() override;
};

}  // namespace game
