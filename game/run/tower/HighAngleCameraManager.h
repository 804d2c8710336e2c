#pragma once
#include "game/common/Game.h"

namespace game {

// Tilts the run's camera down and raises it, if the configuration says so.
class HighAngleCameraManager : public Component {
 public:
  Ref<GameObject> mainCameraObject;
  void ApplyConfiguration();

 protected:
  void OnStart() override { ApplyConfiguration(); }
};

}  // namespace game
