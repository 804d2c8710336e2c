#include "game/run/boosters/BoosterFlash.h"

#include <algorithm>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"

namespace game {

void BoosterFlash::OnCreated() {
  if (content) {
    place_ = content->LocalPosition();
    scale_ = content->Scale();
  }
  if (!wasPlayed_) Object().SetActive(false);  // Play may have activated the object before this call
}

void BoosterFlash::Play(float distance) {
  if (!content) return;
  constexpr float appear = 0.3f;
  const bool sinks = distance > 0;
  StopTweens(this);
  wasPlayed_ = true;
  Object().SetActive(true);
  content->SetLocalPosition(place_);
  content->SetScale(0);
  Sequence steps;
  steps.Then(StretchTo(*content, scale_, appear).Ease(Ease::OutBack, 2)).Pause(std::max(stay - appear, 0.0f));
  if (sinks) steps.Then(content->MoveTo(place_ - Vec3{0, distance, 0}, fxDuration).Ease(Ease::InSine));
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
