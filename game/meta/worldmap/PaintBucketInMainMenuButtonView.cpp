/*
 * Offers the bucket on a button, passes its clicks on as Click, and builds the flight to the
 * country. ApplyAnimation only describes the movement; it runs once the caller plays the returned
 * tween.
 */
#include "game/meta/worldmap/PaintBucketInMainMenuButtonView.h"

#include <string>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace game {

void PaintBucketInMainMenuButtonView::OnCreated() {
  button->Clicked.Add(this, [this] { Click.Raise(); });
}

void PaintBucketInMainMenuButtonView::SetFillAmount(int percent) {
  fillText->SetText("+" + std::to_string(percent) + "%");
}

void PaintBucketInMainMenuButtonView::SetEnabled(bool isEnabled) {
  Transform& place = button->Place();
  // A growth that is still running would fight with the new one or go on after hiding.
  StopTweens(place);
  button->Object().SetActive(isEnabled);
  if (!isEnabled) return;
  button->SetInteractable(true);
  place.SetScale(1);
  place.ScaleTo(0, 0.3f).Backwards().Ease(Ease::OutBack).Play(place);
}

// Needs paintBucketParent to be set.
Tween PaintBucketInMainMenuButtonView::ApplyAnimation(Vec2 target) {
  constexpr float flight = 0.75f, pouring = 0.45f, bow = 300;
  Rect& bucket = *paintBucketParent;
  const Rect& around = *bucket.Place().Parent()->Get<Rect>();
  const Vec2 middle = around.Size() * 0.5f;
  // Both ends are measured from the middle of the bucket's parent.
  const Vec2 from = around.FromCanvas(button->Area().Center()) - middle, to = around.FromCanvas(target) - middle;
  // For a target on the right this is -1, so the path bows to the left and the bucket turns by
  // -115 degrees.
  const float side = to.x > from.x ? -1.0f : 1.0f;  // away from where it lands
  const Vec2 high = (from + to) * 0.5f + Vec2{side * bow, 0};

  Sequence steps;
  steps.Call([&bucket] {
    bucket.Object().SetActive(true);
    bucket.Place().SetScale(1);
    bucket.Place().SetLocalRotation({});
  });
  steps.Then(Change(0, 1, flight, [&bucket, from, high, to](double time) {
               const auto t = static_cast<float>(time);
               // A quadratic Bézier curve with `high` as its control point. Halfway the weights
               // are 0.25, 0.5 and 0.25, so the bucket passes 150 beside the straight line, half
               // of `bow`.
               bucket.SetPosition(from * ((1 - t) * (1 - t)) + high * (2 * t * (1 - t)) + to * (t * t));
             }).Ease(Ease::InOutSine));
  steps.With(bucket.Place().ScaleTo(1.5f, flight));
  steps.Then(bucket.Place().TurnTo(Rotation::Euler(0, 0, side * 115), pouring).Ease(Ease::OutBack));
  return steps;
}

}  // namespace game
