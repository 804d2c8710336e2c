#include "game/ui/kits/GlareMotion.h"

#include "engine/ui/Rect.h"

namespace game {

void GlareMotion::OnStart() {
  if (_autoPlay) Glare();
}

void GlareMotion::Glare() {
  Rect& area = *Get<Rect>();
  Sequence pass;
  pass.Then(area.MoveTo(_fromAnchoredPosition, 0));
  pass.Pause(_passDelay);
  pass.Then(area.MoveTo(_toAnchoredPosition, _passDuration).Ease(_ease));
  pass.Repeat(_loops).Play(this);
  area.SetPosition(_fromAnchoredPosition);
}

}  // namespace game
