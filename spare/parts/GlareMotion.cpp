/*
 * Moves an object's rect between two positions in a repeating tween.
 */
#include "spare/parts/GlareMotion.h"

#include "engine/ui/Rect.h"

namespace game {

void GlareMotion::OnStart() {
  if (autoPlay) Glare();
}

void GlareMotion::Glare() {
  StopTweens(this);
  Rect& area = *Get<Rect>();
  Sequence pass;
  // Part of the sequence, so that each repetition begins at the start position.
  pass.Then(area.MoveTo(fromAnchoredPosition, 0));
  pass.Pause(passDelay);
  pass.Then(area.MoveTo(toAnchoredPosition, passDuration).Ease(ease));
  pass.Repeat(loops).Play(this);
  area.SetPosition(fromAnchoredPosition);
}

}  // namespace game
