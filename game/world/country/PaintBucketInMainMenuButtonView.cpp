/*
 * Shows and hides the button that offers a paint bucket, and builds the animation in which the
 * bucket flies to the country and tips over. SetEnabled stores the wanted state, and UpdateView
 * compares it with the state shown last, so that repeated calls do not restart an animation.
 * PlayApplyAnimation hides the button through the same path and ignores clicks until the bucket is
 * poured out.
 */
#include "game/world/country/PaintBucketInMainMenuButtonView.h"

#include <string>
#include <utility>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/parts/texts/PercentText.h"
#include "game/world/country/CountryShapesController.h"
#include "game/world/map/WorldV3HapticsController.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

// Gives -1 for a target on the right, else 1. The bow of the flight and the tilt of the bucket
// both use it.
static float SideOf(Vec2 from, Vec2 to) { return to.x > from.x ? -1.0f : 1.0f; }

void PaintBucketInMainMenuButtonView::Initialize() {
  if (std::exchange(isInitialized_, true)) return;
  // Read before an animation can change it, since hiding shrinks the button to 0.
  startScale_ = button->Place().Scale();
  button->Object().SetActive(false);
  button->Clicked.Add(this, &PaintBucketInMainMenuButtonView::OnButtonClicked);
  // Enables the button only while a video is loaded. After each video, also one for another offer, the next one has to
  // load first.
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(this, [this](bool isLoaded) { button->SetInteractable(isLoaded); });
  UpdateView();
}
void PaintBucketInMainMenuButtonView::OnEnabled() {
  if (isShowing_) PlayShowAnimation();
}
void PaintBucketInMainMenuButtonView::OnButtonClicked() {
  if (!isBusy_) Click.Raise();
}

void PaintBucketInMainMenuButtonView::SetFillAmount(int percent) { fillText->SetText("+" + PercentText(percent)); }

void PaintBucketInMainMenuButtonView::SetEnabled(bool isEnabled, bool instantly) {
  Initialize();
  isEnabled_ = isEnabled;
  UpdateView(instantly);
}

void PaintBucketInMainMenuButtonView::UpdateView(bool instantly) {
  const auto shapes = CountryShapesController::Instance();
  // The tint comes before the early return, so a new colour arrives even if the visibility stays
  // the same.
  if (shapes && paintBucketColor) paintBucketColor->SetColor(shapes->GetCountryColors().first);
  if (std::exchange(isShowing_, isEnabled_) == isEnabled_) return;
  Transform& place = button->Place();
  // A disappearance that is still running would otherwise deactivate the button at its end, even
  // if it has been enabled again.
  StopTweens(place);
  if (isEnabled_) {
    isBusy_ = false;
    button->Object().SetActive(true);
    button->SetInteractable(true);
    PlayShowAnimation();
  } else if (instantly) {
    button->Object().SetActive(false);
  } else {
    Sequence()
        .Then(place.ScaleTo(0, 0.3f).Ease(Ease::InBack))
        .Call([this] { button->Object().SetActive(false); })
        .Play(place);
  }
}

void PaintBucketInMainMenuButtonView::PlayShowAnimation() {
  Transform& place = button->Place();
  StopTweens(place);
  // The animation runs backwards, from 0 to the scale set here. Without this, a button stopped
  // halfway would grow only to that size.
  place.SetScale(startScale_);
  place.ScaleTo(0, 0.3f).Backwards().Ease(Ease::OutBack).Play(place);
}

// The positions are read and clicks are blocked at the call, not when the animation starts. The
// caller has to play the result, as its last step lifts the block.
Tween PaintBucketInMainMenuButtonView::PlayApplyAnimation(Vec2 target) {
  constexpr float pouring = 0.45f;
  if (!paintBucketParent) return Sequence().Call([this] { SetEnabled(false); });
  Rect& bucket = *paintBucketParent;
  const Rect& around = *bucket.Place().Parent()->Get<Rect>();
  const Vec2 middle = around.Size() * 0.5f;
  const Vec2 from = around.FromCanvas(button->Area().Center()) - middle, to = around.FromCanvas(target) - middle;

  StopTweens(bucket.Place());  // may still be disappearing from the last time
  isBusy_ = true;
  Sequence steps;
  steps.Call([&bucket, from] {
    bucket.Object().SetActive(true);
    bucket.SetPosition(from);
    bucket.Place().SetScale(1);
    bucket.Place().SetLocalRotation({});
  });
  steps.Pause(secondsBeforeFlight);
  steps.Call([this] { SetEnabled(false); });
  steps.Then(MovePaintBucketIn(from, to));
  steps.Call([] { WorldV3HapticsController::PlayHighlight(); });
  steps.Then(bucket.Place().TurnTo(Rotation::Euler(0, 0, SideOf(from, to) * 115), pouring).Ease(Ease::OutBack));
  // The shrinking is played apart from the returned sequence, which ends before the bucket has
  // disappeared.
  steps.Call([this, &bucket] {
    isBusy_ = false;
    // the delay lets the bucket empty first
    bucket.Place().ScaleTo(0, 0.25f).Ease(Ease::InBack).Delay(0.7f).Play(bucket);
  });
  return steps;
}

// Flies along a curve that bends away from the target.
Tween PaintBucketInMainMenuButtonView::MovePaintBucketIn(Vec2 from, Vec2 to) const {
  constexpr float flight = 0.75f, bow = 300;
  Rect& bucket = *paintBucketParent;
  // This point pulls the curve but does not lie on it; halfway, the bucket is 150 to the side.
  // From (0, 0) to (200, 400), `high` is (-200, 200), and the middle of the flight is (-50, 200)
  // instead of (100, 200).
  const Vec2 high = (from + to) * 0.5f + Vec2{SideOf(from, to) * bow, 0};
  Sequence steps;
  steps.Then(Change(0, 1, flight, [&bucket, from, high, to](double time) {
               const auto t = static_cast<float>(time);
               bucket.SetPosition(from * ((1 - t) * (1 - t)) + high * (2 * t * (1 - t)) + to * (t * t));
             }).Ease(Ease::InOutSine));
  steps.With(bucket.Place().ScaleTo(1.5f, flight));
  return steps;
}

}  // namespace game
