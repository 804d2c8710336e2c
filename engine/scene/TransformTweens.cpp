#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"

namespace engine {

Tween Transform::MoveTo(base::Vec3 localPosition, float seconds) {
  return TweenTo(*this, &Transform::LocalPosition, &Transform::SetLocalPosition, localPosition, seconds);
}

Tween Transform::TurnTo(const base::Rotation& localRotation, float seconds) {
  return TweenTo(*this, &Transform::LocalRotation, &Transform::SetLocalRotation, localRotation, seconds);
}

Tween Transform::ScaleTo(float scale, float seconds) { return StretchTo(*this, {scale, scale, scale}, seconds); }

Tween StretchTo(Transform& place, base::Vec3 scale, float seconds) {
  constexpr auto set = [](Transform& it, base::Vec3 size) { it.SetScale(size); };
  return TweenTo(place, &Transform::Scale, set, scale, seconds);
}

Tween SpringUp(Transform& place, float seconds, float from) {
  place.SetScale(from);
  return place.ScaleTo(1, seconds).Ease(Ease::OutBack);
}

}  // namespace engine
