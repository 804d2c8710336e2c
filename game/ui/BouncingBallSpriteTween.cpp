#include "game/ui/BouncingBallSpriteTween.h"

#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"

namespace game {

static Tween ChangeScale(Transform& place, Vec3 scale, float seconds) {
  return TweenTo(
      place, &Transform::Scale, [](Transform& changed, Vec3 value) { changed.SetScale(value); }, scale, seconds);
}

void BouncingBallSpriteTween::StartBouncing() {
  const Tween up = Place().MoveTo({0, bounceHeight, 0}, bounceUpTime).Relative().Ease(bounceUpEase);
  Sequence bounce;
  bounce.Then(up.BackAndForth(2));
  bounce.With(ChangeScale(Place(), bounceUpScale, 0.05f));
  bounce.With(ChangeScale(Place(), sustainScale, slowToApexTime).Delay(bounceUpTime - slowToApexTime));
  bounce.At(bounceUpTime, ChangeScale(Place(), fallScale, backToFallScaleTime));
  mySequence = bounce.Repeat(Tween::Forever).InRealTime().Play(this);
}

}  // namespace game
