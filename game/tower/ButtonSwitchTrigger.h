#pragma once
#include "game/Game.h"
#include "game/tower/ButtonState.h"

namespace game {

// A button on a ring with a PlatformSwitchReaction: each touch of the ball presses or releases it.
class ButtonSwitchTrigger : public Component {
 public:
  Ref<Transform> button;  // what moves; may have a SwitchColorLerp
  float duration = 0.25f;
  float distance = 45;  // down, in the world
  ButtonState buttonState = ButtonState::Off;

 protected:
  void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
