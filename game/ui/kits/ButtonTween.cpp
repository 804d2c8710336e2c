#include "game/ui/kits/ButtonTween.h"

#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"

namespace game {

void ButtonTween::OnCreated() {
  if (!target) target = Place();
  normalScale_ = target->Scale().x;
}

void ButtonTween::ScaleTo(float scale) {
  StopTweens(this);
  target->ScaleTo(scale, 0.1f).Ease(Ease::InOutSine).InRealTime().Play(this);
}

}  // namespace game
