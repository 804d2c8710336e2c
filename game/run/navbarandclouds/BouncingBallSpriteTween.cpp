#include "game/run/navbarandclouds/BouncingBallSpriteTween.h"

#include <algorithm>

#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"

namespace game {

void BouncingBallSpriteTween::StartBouncing() {
  if (mySequence_.IsPlaying()) return StartTween();  // a bounce restarted in mid-air would never come down again
  const Tween up = Place().MoveTo({0, bounceHeight, 0}, bounceUpTime).Relative().Ease(bounceUpEase);
  Sequence bounce;
  bounce.Then(up.BackAndForth(2));
  bounce.With(StretchTo(Place(), bounceUpScale, 0.05f));
  bounce.With(StretchTo(Place(), sustainScale, slowToApexTime).Delay(bounceUpTime - slowToApexTime));
  bounce.At(bounceUpTime, StretchTo(Place(), fallScale, std::min(backToFallScaleTime, bounceUpTime)));
  mySequence_ = bounce.Repeat(Tween::Forever).InRealTime().Play(this);
}

}  // namespace game
