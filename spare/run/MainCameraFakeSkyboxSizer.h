#pragma once
#include "game/common/Game.h"

namespace game {

// At the start, moves and scales this object, a flat picture of the sky, so that it fills the view of the main camera.
class MainCameraFakeSkyboxSizer : public Component {
 public:
  float baseScale = 1;
  float sizeOffset = 1;

 protected:
  void OnStart() override;
};

}  // namespace game
