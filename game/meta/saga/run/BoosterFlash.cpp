/*
 * Pops the content in, holds it, may let it sink, then shrinks it away and puts the object to
 * sleep. Play can restart at any moment, since it first stops the old tweens and resets position
 * and scale.
 */
#include "game/meta/saga/run/BoosterFlash.h"

#include <algorithm>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"

namespace game {

void BoosterFlash::OnCreated() { Object().SetActive(false); }

void BoosterFlash::Play() {
  if (!content) return;
  constexpr float appear = 0.3f;
  const bool sinks = fxDistance > 0;
  StopTweens(this);
  Object().SetActive(true);
  content->SetLocalPosition({});
  content->SetScale(0);
  Sequence steps;
  // `stay` includes the appearance: 1 second leaves a pause of 0.7, and anything under 0.3 leaves
  // none.
  steps.Then(content->ScaleTo(1, appear).Ease(Ease::OutBack, 2)).Pause(std::max(stay - appear, 0.0f));
  if (sinks) steps.Then(content->MoveTo({0, -fxDistance, 0}, fxDuration).Ease(Ease::InSine));
  steps.Then(content->ScaleTo(0, sinks ? secondsToVanish : fxDuration).Ease(Ease::InBack)).Call([this] {
    Object().SetActive(false);
  });
  steps.Play(this);
}

void BoosterFlash::SuspendForLevelTransition() {
  StopTweens(this);
  Object().SetActive(false);
}

}  // namespace game
