#include "game/run/obstacles/FlippingObstacle.h"

#include "engine/scene/Transform.h"
#include "game/run/obstacles/TurnBy.h"

namespace game {

void FlippingObstacle::OnEnabled() { StartRoutine(Flip()); }

void FlippingObstacle::OnDisabled() {
  StopRoutines();
  FinishTweens(axe);
}

Routine FlippingObstacle::Flip() {
  co_await NextFrame();  // the code that has copied the ring may still change it
  while (isAuto && axe) {
    co_await Seconds(delay / 2);
    if (!axe) co_return;
    Sequence steps;
    steps.Then(axe->TurnTo(Rotation::Euler(10, 0, 0), delay / 2).Relative().Shake(10, false));
    steps.Then(TurnBy(*axe, Vec3::Right, angle * static_cast<float>(direction), duration).Ease(ease)).Play(axe);
    co_await Seconds(delay / 2);
  }
}

}  // namespace game
