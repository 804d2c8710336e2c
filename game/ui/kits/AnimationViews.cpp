#include "game/ui/kits/AnimationViews.h"

#include <stdexcept>
#include <utility>

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/kits/PromiseTools.h"

namespace game {

void AbstractAnimationView::Initialize() {
  if (!std::exchange(initialized, true)) InitializeInternal();
}

void AbstractAnimationView::Rewind(bool enableObject) {
  Initialize();
  Object().SetActive(enableObject);
  RewindInternal();
}

Promise AbstractAnimationView::Play(bool disableObjectWhenFinished, bool forward) {
  Initialize();
  Object().SetActive(true);
  disableObjectOnFinish = disableObjectWhenFinished;
  finishPromise = {};
  playing.Finish();
  playing = PlayInternal(forward).Ease(forward ? easeIn : easeOut).Play(this);
  isPlaying = true;
  playEndTime = Clock::GameTime() + duration * blockModifier;
  StartPlay.Raise(*this);
  if (finishDelay <= 0) return finishPromise;
  return finishPromise.Then([delay = finishDelay] { return PromiseTools::Duration(delay, true); });
}

void AbstractAnimationView::OnFrame() {
  if (!isPlaying || Clock::GameTime() < playEndTime) return;
  isPlaying = false;
  const Promise finished = finishPromise;
  if (disableObjectOnFinish) Object().SetActive(false);
  finished.Resolve();
}

// ---- fade ----

void FadeAnimationView::InitializeInternal() {
  if (const Ref<Picture> picture = Get<Picture>()) {
    startValue = picture->Color();
  } else if (const Ref<Label> text = Get<Label>()) {
    startValue = text->Color();
  } else if (const Ref<Group> group = Get<Group>()) {
    startValue = Color{0, 0, 0, group->Alpha()};
  }
}

void FadeAnimationView::RewindInternal() {
  if (!startValue) return;
  const Color color = startValue->WithAlpha(startValue->a * from);
  if (const Ref<Label> text = Get<Label>()) return text->SetColor(text->Color().WithAlpha(color.a));
  if (const Ref<Picture> picture = Get<Picture>()) return picture->SetColor(color);
  Get<Group>()->SetAlpha(color.a);
}

Tween FadeAnimationView::PlayInternal(bool forward) {
  const float alpha = startValue ? startValue->a * (forward ? to : from) : 0;
  if (const Ref<Label> text = Get<Label>()) return text->ColorTo(text->Color().WithAlpha(alpha), duration);
  if (const Ref<Picture> picture = Get<Picture>()) return picture->ColorTo(picture->Color().WithAlpha(alpha), duration);
  if (const Ref<Group> group = Get<Group>()) return group->FadeTo(alpha, duration);
  return Change(0, 0, duration, [](double) {});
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
  throw std::logic_error("an animation without a direction");
}

void MoveAnimationView::InitializeInternal() {
  const Vec2 canvas = FindAbove<Canvas>()->Area().Size();
  currentPos = Get<Rect>()->Position();
  inPos = currentPos + Outside(inPosition, canvas);
  outPos = currentPos + Outside(outPosition, canvas);
}
void MoveAnimationView::RewindInternal() { Get<Rect>()->SetPosition(inPos); }
Tween MoveAnimationView::PlayInternal(bool forward) {
  return Get<Rect>()->MoveTo(forward ? currentPos : outPos, duration);
}

// ---- scale ----

void UiScaleAnimationView::InitializeInternal() { startScale = Place().Scale(); }
void UiScaleAnimationView::RewindInternal() { Place().SetScale(startScale * fromMultiplier); }
Tween UiScaleAnimationView::PlayInternal(bool forward) {
  const Vec3 scale = startScale * (forward ? toMultiplier : fromMultiplier);
  return punch ? StretchTo(Place(), scale, duration).Relative().Punch() : StretchTo(Place(), scale, duration);
}

}  // namespace game
