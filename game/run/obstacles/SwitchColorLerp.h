#pragma once
#include "game/common/Game.h"
#include "game/run/obstacles/ButtonState.h"

namespace game {

// Makes the button of a ButtonSwitchTrigger, which the ball presses on a ring, flash while it is off.
class SwitchColorLerp : public Component {
 public:
  Color BaseColor, InterpolatingColor;
  Ref<Renderer> movingPlatform;  // gets the same colours
  bool autoStart = true;

  void StopFlashing();
  void SwitchState(ButtonState state);

 protected:
  void OnStart() override;
  void OnFrame() override;

 private:
  Ref<Material> myMaterial_;
  bool flashing_ = false;
};

}  // namespace game
