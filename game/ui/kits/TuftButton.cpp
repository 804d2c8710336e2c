#include "game/ui/kits/TuftButton.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Button.h"
#include "engine/ui/Picture.h"
#include "game/ui/kits/TuftFlash.h"

namespace game {

void TuftPressable::OnCreated() { startScale = Place().Scale(); }
void TuftPressable::Init() {
  startScale = Place().Scale();
  TuftEnabled = true;
}

void TuftPressable::OnPress(Vec2) { ScaleTo(shrinkAnimScale, shrinkAnimDuration, Ease::Linear); }
void TuftPressable::OnRelease(Vec2, bool) { ScaleTo(1, returnAnimDuration, Ease::OutBounce); }

void TuftPressable::ScaleTo(float share, float seconds, Ease ease) {
  if (watched && !(watched->IsInteractable() && TuftEnabled)) return;
  tween.Stop();
  if (!TuftEnabled) return;
  tween = StretchTo(Place(), startScale * share, seconds).Ease(ease).Play(this);
}

void TuftPressable::OnDisabled() {
  tween.Stop();
  Place().SetScale(startScale);
}

// ---- buttons ----

void TuftButton::Init() {
  TuftPressable::Init();
  buttonImage = Get<Picture>();
  SetTuftButton(Get<Button>());
  if (!overridePixelPerfect) MakePixelPerfect();
}

void TuftButton::MakePixelPerfect() {
  if (!buttonImage) return;
  Rect& area = Area();
  const auto even = [](float length) { return 2 * std::ceil(length / 2); };
  const Vec2 now = area.Size(), least = buttonImage->SpriteSize();
  const Vec2 size = {even(std::max(now.x, least.x)), even(std::max(now.y, least.y))};
  area.SetSize(area.GetLayout().size + size - now);
  area.SetPosition({std::floor(area.Position().x), std::floor(area.Position().y)});
}

// ---- what lights up ----

void TuftSelectable::Init() {
  TuftButton::Init();
  ResetHighlight();
}

void TuftSelectable::ResetHighlight() {
  highlightChain.Stop();
  if (!highlightImage && buttonImage) highlightImage = TuftFlash::AddHighlight(*buttonImage);
  if (highlightImage) highlightImage->SetColor(highlightImage->Color().WithAlpha(0));
}

void TuftSelectable::OnPress(Vec2 point) {
  TuftPressable::OnPress(point);
  ResetHighlight();
}

void TuftSelectable::OnRelease(Vec2 point, bool inside) {
  TuftPressable::OnRelease(point, inside);
  if (!highlightImage) return;
  const Color color = highlightImage->Color();
  Sequence flash;
  flash.Then(highlightImage->ColorTo(color.WithAlpha(AlphaTarget), flashUp).Ease(Ease::Linear));
  flash.Then(highlightImage->ColorTo(color.WithAlpha(0), flashDown).Ease(Ease::Linear));
  highlightChain.Stop();
  highlightChain = flash.Play(this);
}

void TuftSelectable::OnDisabled() {
  ResetHighlight();
  TuftPressable::OnDisabled();
}

}  // namespace game
