/*
 * Small effects for screens that do not depend on each other: some answer a finger, some run by
 * themselves, some wait to be called. Most work by a tween on a scale, size or value. The press
 * effects keep their Playback, so that a new press or release ends the motion before it.
 */
#include "game/ui/kits/Widgets.h"

#include <cmath>

#include "base/Random.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"

namespace game {

// ---- under the finger ----

void SquishyButtonV2::OnCreated() { initScale_ = Place().Scale().x; }
// Aims at 0.9 of the scale taken at creation, not of the present one, so quick presses during the
// bounce do not shrink it further and further.
void SquishyButtonV2::OnPress(Vec2) {
  ClearTween();
  playing_ = Place().ScaleTo(initScale_ * 0.9f, shrinkAnimDuration).Ease(Ease::Linear).Play(this);
}
void SquishyButtonV2::OnRelease(Vec2, bool) {
  ClearTween();
  playing_ = Place().ScaleTo(initScale_, returnAnimDuration).Ease(Ease::OutBounce).Play(this);
}

void ButtonScaleAnim::OnCreated() { target_ = customTarget ? customTarget : Ref<Transform>(Place()); }
void ButtonScaleAnim::OnPress(Vec2) {
  playing_.Finish();
  // Has to come before pressedScale(), which takes 0.9 of it: 1.2 gives 1.08.
  originalScale_ = target_->Scale().x;
  ScaleTo(pressedScale());
}
void ButtonScaleAnim::ScaleTo(float scale) {
  playing_.Finish();
  playing_ = target_->ScaleTo(scale, animDuration).Ease(Ease::OutSine).InRealTime().Play(this);
}
void ButtonScaleAnim::OnDisabled() {
  playing_.Finish();
  target_->SetScale(originalScale_);
}

// ---- by itself ----

void ScaleUIEffect::OnStart() {
  // scaleFactor is the scale to reach, not a multiple of the present one.
  const Tween grow = Place().ScaleTo(scaleFactor, duration).Delay(delay);
  (isLooping ? grow.BackAndForth(Tween::Forever) : grow).Play(this);
}

void Rotator::OnFrame() { Place().Turn(Place().Up(), rotationSpeed * Clock::FrameTime()); }

void TextChangeList::OnStart() {
  // Varies the wait by 15 percent either way: a time of 2 gives 1.7 to 2.3 seconds.
  const double seconds = Random::OfDecoration().Between(0.85f * time, 1.15f * time);
  CallAfter(this, Seconds(seconds), [this] { ChangeText(); });
}
// index_ starts at 1, which a list of one text does not have; the modulo then gives 0. An empty
// list has to leave first, since a modulo by 0 is undefined.
void TextChangeList::ChangeText() {
  if (texts.empty()) return;
  text->SetText(texts[index_ % texts.size()]);
  index_ = (index_ + 1) % texts.size();
}

// ---- when told to ----

void RectSizeFill::SetAmount(float amount, float animatedDuration) {
  Rect& area = *Get<Rect>();
  // The full width is -2 times the x position: at -100 it is 200, and an amount of 0.5 gives 100.
  // GetAmount turns this round.
  const Vec2 size = {area.Position().x * amount * -2, area.GetLayout().size.y};
  StopTweens(this);
  TweenTo(area, [](Rect& one) { return one.GetLayout().size; }, &Rect::SetSize, size, animatedDuration).Play(this);
}
float RectSizeFill::GetAmount() const {
  const Layout& layout = Get<Rect>()->GetLayout();
  return layout.position.x == 0 ? 0 : layout.size.x / (layout.position.x * -2);
}

void SliderSnap::SnapToClosest() {
  StopTweens(slider);
  const float value = slider->Value();
  // At equal distance valueB wins: 0.5 between 0 and 1 goes to 1.
  const float closest = std::abs(value - valueA) < std::abs(value - valueB) ? valueA : valueB;
  TweenTo(*slider, &engine::Slider::Value, &engine::Slider::SetValue, closest, 0.1f).Play(this);
}

void MultiTMProText::SetText(const std::string& text) {
  for (const Ref<Label>& label : texts) label->SetText(text);
}
void MultiTMProText::SetColor(int index, Color color) {
  if (index >= 0 && index < std::ssize(texts)) texts[static_cast<std::size_t>(index)]->SetColor(color);
}

void SoftCurrencyHolder::UpdateSoftCurrencyText(const std::string& text) { Text->SetText(text); }

}  // namespace game
