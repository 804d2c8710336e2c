/*
 * Scales an element while it is pressed, fits a button to whole canvas units and flashes a
 * highlight on release. Each Init calls that of its base class first, so the size is settled
 * before the highlight is made. Presses and releases pass through the base class in the same way.
 * Scaling is relative to the scale stored at the start.
 */
#include "spare/parts/TuftButton.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Picture.h"
#include "spare/parts/TuftFlash.h"

namespace game {

void TuftPressable::OnCreated() { startScale_ = Place().Scale(); }
void TuftPressable::Init() {
  // Replaces the scale stored at creation, which serves only until the first frame.
  startScale_ = Place().Scale();
  TuftEnabled = true;
}

void TuftPressable::OnPress(Vec2) {
  // The result is kept for the release, which bounces back only after a press that counted.
  isPressed_ = !watched_ || (watched_->IsInteractable() && TuftEnabled);
  if (isPressed_) ScaleTo(shrinkAnimScale, shrinkAnimDuration, Ease::Linear);
}
void TuftPressable::OnRelease(Vec2, bool) {
  // The button may have become non-interactable since the press. It still returns to its size.
  if (std::exchange(isPressed_, false)) ScaleTo(1, returnAnimDuration, Ease::OutBounce);
}

void TuftPressable::ScaleTo(float share, float seconds, Ease ease) {
  tween_.Stop();
  if (!TuftEnabled) return;
  // Based on the stored scale, not the present one, so quick presses do not add up. A start scale
  // of 2 shrinks to 1.9 with a share of 0.95, however often it is pressed.
  tween_ = StretchTo(Place(), startScale_ * share, seconds).Ease(ease).InRealTime().Play(this);
}

void TuftPressable::OnDisabled() {
  tween_.Stop();
  Place().SetScale(startScale_);
}

// ---- buttons ----

void TuftButton::Init() {
  TuftPressable::Init();
  if (!buttonImage) buttonImage = Get<Picture>();
  SetTuftButton(Get<Button>());
  if (!overridePixelPerfect) MakePixelPerfect();
}

void TuftButton::MakePixelPerfect() {
  if (!buttonImage) return;
  Rect& area = Area();
  // A length of 101 becomes 102, while 100 stays.
  const auto even = [](float length) { return 2 * std::ceil(length / 2); };
  const Vec2 now = area.Size(), least = buttonImage->SpriteSize();
  const Vec2 size = {even(std::max(now.x, least.x)), even(std::max(now.y, least.y))};
  // Only the difference is added, because the layout's size need not equal the actual size. An
  // actual size of 101 that becomes 102 adds 1 to the layout's size.
  area.SetSize(area.GetLayout().size + size - now);
  const Vec3 moved = Place().LocalPosition(), whole = {std::floor(moved.x), std::floor(moved.y), 0};
  const Vec2 place = area.Position() + Vec2{moved.x, moved.y};
  // Rounds the sum of both positions. With 10.6 here and 3.7 in the transform, the sum 14.3
  // becomes 14: the transform gets 3 and the rect 11.
  area.SetPosition({std::floor(place.x) - whole.x, std::floor(place.y) - whole.y});
  Place().SetLocalPosition(whole);
}

// ---- highlight ----

void TuftSelectable::Init() {
  TuftButton::Init();
  ResetHighlight();
}

void TuftSelectable::ResetHighlight() {
  // Otherwise each press would leave one more highlight on the button.
  RemoveHighlight();
  // Copies the button's present look.
  if (const Ref<Picture> own = Get<Picture>()) highlightImage_ = TuftFlash::AddHighlight(*own);
}
void TuftSelectable::RemoveHighlight() {
  highlightChain_.Stop();
  if (highlightImage_) highlightImage_->Object().Destroy();
}

void TuftSelectable::OnPress(Vec2 point) {
  TuftPressable::OnPress(point);
  ResetHighlight();
}

void TuftSelectable::OnRelease(Vec2 point, bool inside) {
  TuftPressable::OnRelease(point, inside);
  // The flash ends by destroying the highlight. The next press makes a new one.
  if (!highlightImage_) return;
  Sequence flash;
  flash.Then(highlightImage_->FadeTo(AlphaTarget, flashUp).Ease(Ease::Linear));
  flash.Then(highlightImage_->FadeTo(0, flashDown).Ease(Ease::Linear));
  flash.Call([this] { RemoveHighlight(); });
  highlightChain_.Stop();
  highlightChain_ = flash.InRealTime().Play(this);
}

void TuftSelectable::OnDisabled() {
  RemoveHighlight();
  TuftPressable::OnDisabled();
}

}  // namespace game
