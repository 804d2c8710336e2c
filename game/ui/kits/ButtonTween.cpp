#include "game/ui/kits/ButtonTween.h"

#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"

namespace game {

void ButtonTween::OnCreated() {
  if (!target) target = Place();
  normalScale_ = target->Scale();
}

void ButtonTween::OnPress(Vec2) {
  if (normalScale_ == Vec3()) normalScale_ = target->Scale();  // not known earlier: the object may have popped up since
  ScaleTo({0.9f, 0.9f, 0.9f});
}

void ButtonTween::ScaleTo(Vec3 scale) {
  StopTweens(this);
  StretchTo(*target, scale, 0.1f).Ease(Ease::InOutSine).InRealTime().Play(this);
}

}  // namespace game
