/*
 * Places a flag over a country: positions arrive in the country's own space, are limited sideways
 * on the canvas and converted back. Each scale tween first finishes the earlier one on the same
 * transform, so bounces don't pile up.
 */
#include "game/world/country/WorldV3CountryFillIndicatorView.h"

#include <algorithm>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rect.h"

namespace game {

void WorldV3CountryFillIndicatorView::SetEnabled(bool isEnabled) {
  if (!isEnabled) FinishTweens(target->Place());
  target->Object().SetActive(isEnabled);
}
void WorldV3CountryFillIndicatorView::PlayAppearAnimation() {
  FinishTweens(target->Place());
  target->Place().ScaleTo(0, 0.2f).Backwards().Ease(Ease::OutBack).Play(this);
}

// Keeps the flag on the screen for countries that reach to its edge.
static Vec2 OnScreen(const Rect& flag, Vec2 position, float leftmost) {
  const Rect& country = *flag.Place().Parent()->Get<Rect>();
  constexpr float edge = 14;
  const float reach = flag.Size().x / 2 * country.Place().Scale().x + edge;
  const float from = leftmost + reach, to = Canvas::ScreenSize().x - reach;
  const Vec2 place = country.ToCanvas(position);
  // On a very narrow screen `to` falls below `from`; std::max keeps the bounds in order, and the
  // left margin wins.
  return country.FromCanvas({std::clamp(place.x, from, std::max(from, to)), place.y});
}

void WorldV3CountryFillIndicatorView::SetPosition(Vec2 targetPosition) {
  target->SetPosition(OnScreen(*target, targetPosition, leftmost));
}
void WorldV3CountryFillIndicatorView::SetPositionLerped(Vec2 targetPosition, float lerp) {
  const float from = target->Position().y;
  // Y starts from the flag's current place, so two calls with 0.5 cover three quarters of the way.
  SetPosition({targetPosition.x, from + std::clamp(lerp, 0.0f, 1.0f) * (targetPosition.y - from)});
}

void WorldV3CountryFillIndicatorView::SetText(const std::string& shown) { text->SetText(shown); }
void WorldV3CountryFillIndicatorView::PlayTickAnimation() {
  FinishTweens(scaleParent);
  scaleParent->ScaleTo(0.1f, 0.15f).Relative().Punch(5, 0.8f).Play(this);
}

}  // namespace game
