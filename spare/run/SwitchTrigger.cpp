/*
 * Reacts to the first collider for which FindAbove finds an mc: turns the handles, stops the
 * flashing of the colour parts and triggers the platform reaction.
 */
#include "spare/run/SwitchTrigger.h"

#include "engine/audio/Sound.h"
#include "engine/physics/Collider.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/run/ball/mc.h"
#include "game/run/obstacles/PlatformSwitchReaction.h"
#include "game/run/obstacles/SwitchColorLerp.h"
#include "game/run/obstacles/TurnBy.h"

namespace game {

void SwitchTrigger::OnTriggerEnter(Collider& other) {
  // Other colliders do not use up the switch.
  if (used_ || !other.FindAbove<mc>()) return;
  used_ = true;
  if (const Ref<Sound> sound = Get<Sound>()) sound->Play();
  for (const Ref<Transform>& handle : handles) {
    if (!handle || !handle->Object().IsActiveInScene()) continue;
    // With an angle of 45, a direction of -1 turns by -45.
    TurnBy(*handle, Vec3::Right, angle * static_cast<float>(direction), duration).Play(handle);
  }
  for (const Ref<SwitchColorLerp>& part : colorSwitches) {
    if (part && part->Object().IsActiveInScene()) part->StopFlashing();
  }
  if (platformSwitchReaction) platformSwitchReaction->Triggered(platformSwitchReaction->startDirection);
}

}  // namespace game
