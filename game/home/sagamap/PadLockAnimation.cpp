#include "game/home/sagamap/PadLockAnimation.h"

#include "engine/scene/GameObject.h"
#include "engine/tween/Animator.h"

namespace game {

void PadLockAnimation::OnEnabled() {
  if (animationObject) animationObject->SetActive(false);
}

void PadLockAnimation::Play() {
  StopRoutines();
  if (oldObject) oldObject->SetActive(true);
  if (animationObject) {
    animationObject->SetActive(false);  // restarts the animation
    animationObject->SetActive(true);
  }
  StartRoutine(Open());
}

Routine PadLockAnimation::Open() {
  co_await NextFrame();
  if (oldObject) oldObject->SetActive(false);
  co_await Seconds(delay);
  if (animator) animator->Trigger(UNLOCK_TRIGGER);
}

}  // namespace game
