/*
 * Animates objects by fading, moving or scaling them. Play and Rewind in the base class call
 * Initialize first, which stores the original look once, and leave the visible change to the
 * virtual methods of the derived classes. Play starts the tween and notes an end time; OnFrame
 * watches that time and fulfils the promise, independently of the tween. Targets are computed from
 * the stored look, so repeated runs do not add up.
 */
#include "spare/parts/AnimationViews.h"

#include <stdexcept>

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "spare/common/PromiseTools.h"

namespace game {

void AbstractAnimationView::Initialize() {
  if (initialized_) return;
  InitializeInternal();
  initialized_ = true;
}

Ref<Rect> AbstractAnimationView::RectTransform() {
  if (!rect_) rect_ = Get<Rect>();
  return rect_;
}

void AbstractAnimationView::Rewind(bool enableObject) {
  Initialize();
  Object().SetActive(enableObject);
  FinishTweens(this);  // the tweens last longer than the promise
  // Must follow FinishTweens, since a running tween would overwrite the start values.
  RewindInternal();
}

Promise AbstractAnimationView::Play(bool disableObjectWhenFinished, bool forward) {
  Initialize();
  Object().SetActive(true);
  disableObjectOnFinish_ = disableObjectWhenFinished;
  finishPromise_ = {};
  FinishTweens(this);
  PlayInternal(forward).Ease(forward ? easeIn : easeOut).Play(this);
  isPlaying_ = true;
  // With the defaults, the promise is due after 0.1 * 0.8 = 0.08 seconds, while the tween runs for
  // 0.1.
  playEndTime_ = Clock::GameTime() + duration * blockModifier;
  StartPlay.Raise(*this);
  if (finishDelay <= 0) return finishPromise_;
  // Delays only the returned promise; OnFrame still deactivates the object at `playEndTime_`.
  return finishPromise_.Then([delay = finishDelay] { return PromiseTools::Duration(delay, true); });
}

void AbstractAnimationView::OnFrame() {
  if (!isPlaying_ || Clock::GameTime() < playEndTime_) return;
  // Cleared before the promise is resolved, so that a callback can call Play again without its new
  // run being cancelled.
  isPlaying_ = false;
  // The copy still belongs to this run if code that reacts to the deactivation calls Play and
  // replaces `finishPromise_`.
  const Promise finished = finishPromise_;
  if (disableObjectOnFinish_) Object().SetActive(false);
  finished.Resolve();
}

// ---- fade ----

void FadeAnimationView::InitializeInternal() {
  if (const Ref<Picture> picture = Get<Picture>()) {
    startValue_ = picture->Color();
  } else if (const Ref<Label> text = Get<Label>()) {
    startValue_ = text->Color();
  } else if (const Ref<Group> group = Get<Group>()) {
    // Only the alpha of this colour is used for a group.
    startValue_ = Color{0, 0, 0, group->Alpha()};
  }
}

void FadeAnimationView::RewindInternal() {
  if (!startValue_) return;
  // An original alpha of 0.5 and a `from` of 0.2 give 0.1.
  const Color color = startValue_->WithAlpha(startValue_->a * from);
  if (const Ref<Label> text = Get<Label>()) return text->SetColor(text->Color().WithAlpha(color.a));
  if (const Ref<Picture> picture = Get<Picture>()) return picture->SetColor(color);
  Get<Group>()->SetAlpha(color.a);
}

// Fades only the alpha, so that other code can change the colour.
template <class Element>
static Tween FadeTo(Element& element, float alpha, float seconds) {
  const auto get = [](const Element& one) { return one.Color().a; };
  const auto set = [](Element& one, float now) { one.SetColor(one.Color().WithAlpha(now)); };
  return TweenTo(element, get, set, alpha, seconds);
}

Tween FadeAnimationView::PlayInternal(bool forward) {
  // Without an element to fade, an empty tween of the same duration stands in, so Play works as
  // usual.
  if (!startValue_) return Change(0, 0, duration, [](double) {});
  const float alpha = startValue_->a * (forward ? to : from);
  if (const Ref<Label> text = Get<Label>()) return FadeTo(*text, alpha, duration);
  if (const Ref<Picture> picture = Get<Picture>()) return FadeTo(*picture, alpha, duration);
  return Get<Group>()->FadeTo(alpha, duration);
}

// ---- move ----

static Vec2 Outside(Directions side, Vec2 canvas) {
  switch (side) {
    case Directions::Left:
      return {-canvas.x, 0};
    case Directions::Right:
      return {canvas.x, 0};
    case Directions::Top:
      return {0, canvas.y};
    case Directions::Bottom:
      return {0, -canvas.y};
  }
  // Reached only by a value that is not one of the enumerators.
  throw std::logic_error("the direction of the animation is unknown");
}

void MoveAnimationView::InitializeInternal() {
  // The object must lie below a Canvas, whose size sets the distance.
  const Vec2 canvas = FindAbove<Canvas>()->Area().Size();
  currentPos_ = RectTransform()->Position();
  inPos_ = currentPos_ + Outside(inPosition, canvas);
  outPos_ = currentPos_ + Outside(outPosition, canvas);
}
void MoveAnimationView::RewindInternal() { RectTransform()->SetPosition(inPos_); }
Tween MoveAnimationView::PlayInternal(bool forward) {
  // Backwards does not return to `inPos_`: with the defaults, the object enters from the left and
  // leaves to the right.
  return RectTransform()->MoveTo(forward ? currentPos_ : outPos_, duration);
}

// ---- scale ----

void UiScaleAnimationView::InitializeInternal() { startScale_ = Place().Scale(); }
void UiScaleAnimationView::RewindInternal() { Place().SetScale(startScale_ * fromMultiplier); }
Tween UiScaleAnimationView::PlayInternal(bool forward) {
  const Vec3 scale = startScale_ * (forward ? toMultiplier : fromMultiplier);
  // As the punch is relative, `scale` is added to the present size: a size of 1 and a
  // `toMultiplier` of 0.2 swell to 1.2 and return to 1.
  return punch ? StretchTo(Place(), scale, duration).Relative().Punch() : StretchTo(Place(), scale, duration);
}

}  // namespace game
