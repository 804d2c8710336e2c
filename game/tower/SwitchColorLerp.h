#pragma once
#include "game/Game.h"
#include "game/tower/ButtonState.h"

namespace game {

// Flashes until its switch is used.
class SwitchColorLerp : public Component {
 public:
  Color BaseColor, InterpolatingColor;
  Ref<Renderer> movingPlatform;  // looks the same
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
