/*
 * Moves, labels and animates the mark that shows how full a country is. Appearing scales the
 * target itself, a tick scales scaleParent, and both end older tweens on their object first.
 */
#include "game/meta/worldmap/WorldV3CountryFillIndicatorView.h"

#include <algorithm>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rect.h"

namespace game {

void WorldV3CountryFillIndicatorView::SetEnabled(bool isEnabled) {
  if (!isEnabled) FinishTweens(target->Place());
  target->Object().SetActive(isEnabled);
}
void WorldV3CountryFillIndicatorView::PlayAppearAnimation() {
  FinishTweens(target->Place());
  // Backwards grows it from 0 to the scale it has now, so that must be the full one and not that
  // of a half-played tween.
  target->Place().ScaleTo(0, 0.2f).Backwards().Ease(Ease::OutBack).Play(this);
}

void WorldV3CountryFillIndicatorView::SetPosition(Vec2 targetPosition) { target->SetPosition(targetPosition); }
void WorldV3CountryFillIndicatorView::SetPositionLerped(Vec2 targetPosition, float lerp) {
  const float from = target->Position().y;
  // Only the height glides, x jumps: from y 100 to 200 a lerp of 0.25 gives 125, and the same call
  // again about 144.
  target->SetPosition({targetPosition.x, from + std::clamp(lerp, 0.0f, 1.0f) * (targetPosition.y - from)});
}

void WorldV3CountryFillIndicatorView::SetText(const std::string& shown) { text->SetText(shown); }
void WorldV3CountryFillIndicatorView::PlayTickAnimation() {
  FinishTweens(scaleParent);
  scaleParent->ScaleTo(1.1f, 0.15f).Punch(5, 0.8f).Play(this);
}

}  // namespace game
