#pragma once
#include "game/common/Game.h"
#include "game/run/obstacles/ButtonState.h"

namespace game {

// A button on a ring with a PlatformSwitchReaction. Each touch of the ball presses or releases the button.
class ButtonSwitchTrigger : public Component {
 public:
  Ref<Transform> button;  // the part that moves; may have a SwitchColorLerp
  float duration = 0.25f;
  float distance = 45;  // how far the button moves down, in units of the world
  ButtonState buttonState = ButtonState::Off;

 protected:
  void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
