#include "game/run/obstacles/ButtonSwitchTrigger.h"

#include "engine/physics/Collider.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/run/ball/mc.h"
#include "game/run/obstacles/PlatformSwitchReaction.h"
#include "game/run/obstacles/SwitchColorLerp.h"

namespace game {

void ButtonSwitchTrigger::OnTriggerEnter(Collider& other) {
  const Ref<PlatformSwitchReaction> reaction = FindAbove<PlatformSwitchReaction>();
  if (!reaction || !other.FindAbove<mc>()) return;
  const bool pressed = buttonState == ButtonState::Off;
  buttonState = pressed ? ButtonState::On : ButtonState::Off;
  if (button) {
    const Vec3 way{0, pressed ? -distance : distance, 0};
    TweenTo(*button, &Transform::Position, &Transform::SetPosition, way, duration).Relative().Play(button);
    if (const auto light = button->FindBelow<SwitchColorLerp>()) light->SwitchState(buttonState);
  }
  reaction->ButtonChange(buttonState);
}

}  // namespace game
