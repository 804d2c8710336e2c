#include "game/parts/widgets/ButtonTween.h"

#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"

namespace game {

void ButtonTween::OnCreated() {
  if (!target) target = Place();
  normalScale_ = target->Scale();
}

void ButtonTween::OnPress(Vec2) {
  // The object had no size when it was created, and has popped up since.
  if (normalScale_ == Vec3()) normalScale_ = target->Scale();
  ScaleTo({0.9f, 0.9f, 0.9f});
}

void ButtonTween::ScaleTo(Vec3 scale) {
  StopTweens(this);
  StretchTo(*target, scale, 0.1f).Ease(Ease::InOutSine).InRealTime().Play(this);
}

}  // namespace game
