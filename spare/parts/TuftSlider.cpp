/*
 * Shows a fill by resizing the object's Rect around a pivot at its fixed end. Init measures the
 * full width on which Show relies; until then, Show only stores the fill, and Init applies it
 * later.
 */
#include "spare/parts/TuftSlider.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/tween/Motion.h"
#include "engine/ui/Picture.h"

namespace game {

void TuftSlider::OnStart() {
  // A second Init would take an already shortened bar for the full width.
  if (initOnAwake && !isInitialised_) Init();
}

Ref<Picture> TuftSlider::Graphic() const { return graphic_ ? graphic_ : Get<Picture>(); }

void TuftSlider::Init() {
  const Ref<Rect> area = Get<Rect>();
  if (!area) return;
  Layout layout = area->GetLayout();
  const Vec2 pivot{leftToRight ? 0.0f : 1.0f, 0.5f}, way = pivot - layout.pivot;
  // Moving the pivot alone would shift the area. With a size of 200, going from pivot 0.5 to 0
  // moves the position by -100.
  layout.position = layout.position + Vec2{layout.size.x * way.x, layout.size.y * way.y};  // keeps the area in place
  layout.pivot = pivot;
  initialWidth_ = area->Size().x;
  initialSizeDelta_ = layout.size;
  isInitialised_ = true;
  area->SetLayout(layout);
  Show(fill);
}

void TuftSlider::SetCurrentFill(float value) {
  Show(value);
  ClearTween();
}
void TuftSlider::ClearTween() {
  tween_.Stop();
  lastFill_ = fill;
}
void TuftSlider::Show(float value) {
  fill = value;
  // Subtracts the empty part from the original size: a width of 200 at a fill of 0.25 loses 150.
  if (isInitialised_) Get<Rect>()->SetSize({initialSizeDelta_.x - initialWidth_ * (1 - fill), initialSizeDelta_.y});
}

void TuftSlider::SetFill(float value, bool animated) {
  if (std::abs(value - lastFill_) < 0.01f) return;
  lastFill_ = value;
  const float target = std::clamp(value, 0.0f, 1.0f);
  tween_.Stop();
  if (!animated) return Show(target);
  tween_ = TweenTo(*this, &TuftSlider::CurrentFill, &TuftSlider::Show, target, slideDuration).Ease(easeType).Play(this);
}

}  // namespace game
