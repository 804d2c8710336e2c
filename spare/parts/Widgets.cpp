/*
 * Implements small, independent components for screens: scaling under a touch, effects that start
 * by themselves, panels fitted to the safe area, and actions that wait for a call. Where a touch
 * or a call starts a tween, the former tween is stopped or finished first, so that two of them do
 * not fight over one value. SafeArea and SafeAreaIgnorer work as a pair: the first lays out its
 * panel, then hands the full-screen reference to the ignorers below it.
 */
#include "spare/parts/Widgets.h"

#include <algorithm>
#include <cmath>

#include "base/Random.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "game/parts/widgets/RectEdgeExtensions.h"

namespace game {

// ---- while touched ----

void SquishyButtonV2::OnCreated() { initScale = Place().Scale().x; }
// The goal is a share of the stored initScale, not of the present scale, so quick repeated presses
// do not shrink the button further each time.
void SquishyButtonV2::OnPress(Vec2) {
  ClearTween();
  playing_ = Place().ScaleTo(initScale * 0.9f, shrinkAnimDuration).Ease(Ease::Linear).Play(this);
}
void SquishyButtonV2::OnRelease(Vec2, bool) {
  ClearTween();
  playing_ = Place().ScaleTo(initScale, returnAnimDuration).Ease(Ease::OutBounce).Play(this);
}

void ButtonScaleAnim::OnCreated() { target_ = customTarget ? customTarget : Ref<Transform>(Place()); }
void ButtonScaleAnim::OnPress(Vec2) {
  if (!target_) return;   // the target may be destroyed before its button
  FinishTweens(target_);  // it may still be appearing
  wasPressed_ = true;
  // This has to follow FinishTweens. Read in the middle of a tween, it would store a scale in
  // between, and the release would return to that.
  originalScale_ = target_->Scale().x;
  ScaleTo(pressedScale());
}
void ButtonScaleAnim::ScaleTo(float scale) {
  if (!target_) return;
  FinishTweens(target_);
  target_->ScaleTo(scale, animDuration).Ease(Ease::OutSine).InRealTime().Play(this);
}
void ButtonScaleAnim::OnDisabled() {
  FinishTweens(target_);
  // Before the first press, originalScale_ is still 1 and would overwrite the authored scale of a
  // button that was never touched.
  if (target_ && wasPressed_) target_->SetScale(originalScale_);
}

// ---- automatic ----

void ScaleUIEffect::OnStart() {
  const Tween grow = Place().ScaleTo(scaleFactor, duration).Delay(delay);
  (isLooping ? grow.BackAndForth(Tween::Forever) : grow).Play(this);
}

void Rotator::OnFrame() { Place().Turn(Place().Up(), rotationSpeed * Clock::FrameTime()); }

void TextChangeList::OnStart() {
  // With time = 2, the change comes between 1.7 and 2.3 seconds, so lists with the same time need
  // not change together.
  const double seconds = Random::OfDecoration().Between(0.85f * time, 1.15f * time);
  CallAfter(this, Seconds(seconds), [this] { ChangeText(); });
}
void TextChangeList::ChangeText() {
  if (texts.empty()) return;
  // index_ starts at 1, so with a single text the modulo keeps this read in range: 1 % 1 is 0.
  if (text) text->SetText(texts[index_ % texts.size()]);
  index_ = (index_ + 1) % texts.size();
}

Rect& TransitionView::Panel() const { return rectTransform ? *rectTransform : *Get<Rect>(); }
float& TransitionView::Along(Vec2& place) const {
  return transitionType == ETransitionType::HORIZONTAL ? place.x : place.y;
}
void TransitionView::Slide(float from, float to, float delay) {
  StopTweens(this);
  const auto put = [this](double at) {
    // The position is read again at each step and only one coordinate is replaced, so the other
    // axis stays free for other movement.
    Vec2 place = Panel().Position();
    Along(place) = static_cast<float>(at);
    Panel().SetPosition(place);
  };
  // Applied at once, because the tween may wait for its delay and the panel would stay at its old
  // place until then.
  put(from);
  Change(from, to, transitionData.duration, put).Ease(transitionData.ease).Delay(delay).Play(this);
}
void TransitionView::TransitionShow() {
  // Stored only once, since a later call may come in the middle of a slide, when the position is
  // not the place at rest.
  if (!endPos_) endPos_ = Panel().Position();
  Slide(0, Along(*endPos_), transitionData.delay);
}
void TransitionView::TransitionHide() {
  Vec2 now = Panel().Position();
  if (!endPos_) endPos_ = now;
  // Starts from the present position, so hiding a panel that is still sliding in does not make it
  // jump.
  Slide(Along(now), 0, 0);
}

// ---- for screens with notches ----

void SafeArea::OnFrame() {
  // Setup stores both values, so this test succeeds once for each change and not in every frame.
  if (Device::SafeInsets() != currentSafeAreaRect_ || Device::ScreenSize() != currentScreen_) Setup();
}

void SafeArea::Setup() {
  currentSafeAreaRect_ = Device::SafeInsets();
  currentScreen_ = Device::ScreenSize();
  const auto& [left, right, bottom, top] = currentSafeAreaRect_;
  // At least 1, so that a screen size of 0 does not lead to a division by zero.
  const float width = std::max(currentScreen_.x, 1.0f), height = std::max(currentScreen_.y, 1.0f);
  Rect& panel = rectTransform ? *rectTransform : *Get<Rect>();
  Layout layout = panel.GetLayout();
  // Anchors are fractions of the parent, so each inset is divided by the screen size: with a
  // height of 2000 and a top inset of 100, the upper anchor is 1 - 0.05 = 0.95.
  layout.from = {left / width, bottom / height};
  layout.to = {1 - right / width, 1 - top / height};
  panel.SetLayout(layout);
  if (!fullScreenReference) return;
  for (const Ref<SafeAreaIgnorer>& one : panel.Object().FindAllBelow<SafeAreaIgnorer>()) {
    // The search includes the panel's own object, whose new layout must not be overwritten.
    if (&one->Object() != &panel.Object()) one->UpdateRectTransform(*fullScreenReference);
  }
}

void SafeAreaIgnorer::UpdateRectTransform(const Rect& reference) {
  const auto& [from, to, pivot, position, size] = reference.GetLayout();
  Rect& area = *Get<Rect>();
  // Each edge of the reference is measured from its anchor through the pivot. With position 0,
  // pivot 0.5 and size 100, all four distances are -50, and a negative distance lies beyond the
  // parent's edge.
  SetLeft(area, position.x - pivot.x * size.x);
  SetBottom(area, position.y - pivot.y * size.y);
  SetRight(area, -(position.x + (1 - pivot.x) * size.x));
  SetTop(area, -(position.y + (1 - pivot.y) * size.y));
}

// ---- on request ----

void NoThanksButton::OnStart() {
  if (const Ref<Group> group = Get<Group>()) group->SetAlpha(0);
}
void NoThanksButton::DelayActivate() {
  // real time, so that the button also appears while the game is paused
  CallAfter(this, RealSeconds(delayTime), [this] {
    if (const Ref<Group> group = Get<Group>()) group->SetAlpha(1);
  });
}

void AnimatorPlay::SetBoolParameterValue(bool value) {
  if (anim) anim->Switch(boolParameter, value);
}

void RectSizeFill::SetAmount(float amount, float animatedDuration) {
  Rect& area = *Get<Rect>();
  const auto width = [](Rect& one) { return one.GetLayout().size.x; };
  const auto setWidth = [](Rect& one, float to) { one.SetSize({to, one.GetLayout().size.y}); };
  StopTweens(this);
  // The pivot lies half the full width to the left of the anchor, so the position times -2 is the
  // full width: at x = -150, an amount of 0.5 gives a width of 150.
  TweenTo(area, width, setWidth, area.Position().x * amount * -2, animatedDuration).Play(this);
}
float RectSizeFill::GetAmount() const {
  const Layout& layout = Get<Rect>()->GetLayout();
  // Reverses the calculation of SetAmount: a width of 75 at x = -150 is 75 / 300 = 0.25. During
  // the animation, this is the amount reached so far, not the goal.
  return layout.position.x == 0 ? 0 : layout.size.x / (layout.position.x * -2);
}

void SliderSnap::SnapToClosest() {
  if (!slider) return;
  StopTweens(slider);
  const float value = slider->Value();
  // A value exactly in the middle goes to valueB: with 0 and 1, 0.5 becomes 1.
  const float closest = std::abs(value - valueA) < std::abs(value - valueB) ? valueA : valueB;
  TweenTo(*slider, &engine::Slider::Value, &engine::Slider::SetValue, closest, 0.1f).Play(this);
}

void MultiTMProText::SetText(const std::string& text) {
  for (const Ref<Label>& label : texts) {
    if (label) label->SetText(text);
  }
}
void MultiTMProText::SetColor(int index, Color color) {
  // An index out of range becomes a null label, so it is ignored just like an empty entry.
  const Ref<Label> label = index >= 0 && index < std::ssize(texts) ? texts[static_cast<std::size_t>(index)] : nullptr;
  if (label) label->SetColor(color);
}

void SoftCurrencyHolder::UpdateSoftCurrencyText(const std::string& text) {
  if (Text) Text->SetText(text);
}

}  // namespace game
