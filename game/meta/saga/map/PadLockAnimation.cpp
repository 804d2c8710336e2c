#include "game/meta/saga/map/PadLockAnimation.h"

#include "engine/scene/GameObject.h"
#include "engine/tween/Animator.h"

namespace game {

void PadLockAnimation::OnEnabled() {
  if (_animationObject) _animationObject->SetActive(false);
}

void PadLockAnimation::Play() {
  StopRoutines();
  _oldObject->SetActive(true);
  _animationObject->SetActive(false);  // begins anew
  _animationObject->SetActive(true);
  StartRoutine(Open());
}

Routine PadLockAnimation::Open() {
  co_await NextFrame();
  _oldObject->SetActive(false);
  co_await Seconds(_delay);
  _animator->Trigger("Unlock");
}

}  // namespace game
