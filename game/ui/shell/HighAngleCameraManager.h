#pragma once
#include "game/Game.h"

namespace game {

// Tilts the camera of the run down and raises it, when the configuration says so.
class HighAngleCameraManager : public Component {
 public:
  Ref<GameObject> mainCameraObject;
  void ApplyConfiguration();

 protected:
  void OnStart() override { ApplyConfiguration(); }
};

}  // namespace game
