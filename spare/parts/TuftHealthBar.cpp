/*
 * Shows health as layered sliders and a number. Set applies its values at once, while Animate
 * builds a single sequence of tweens and keeps its playback in sequence_. Both first stop a
 * running hit and undo its enlarged scale. Animate leaves the fills and the number where the
 * earlier hit stopped and continues from there.
 */
#include "spare/parts/TuftHealthBar.h"

#include <utility>

#include "base/Text.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "spare/parts/TuftSlider.h"

namespace game {

static Ref<Picture> GraphicOf(const Ref<TuftSlider>& slider) { return slider ? slider->Graphic() : nullptr; }
static void SetAlpha(const Ref<TuftSlider>& slider, float alpha) {
  if (const Ref<Picture> picture = GraphicOf(slider)) picture->SetColor(picture->Color().WithAlpha(alpha));
}
// Casts before dividing, so that 30 of 120 gives 0.25 and not 0. A maximum of 0 or less gives 0.
static float Share(int current, int max) { return max > 0 ? static_cast<float>(current) / static_cast<float>(max) : 0; }

void TuftHealthBar::OnStart() {
  // A hit may have begun before the first frame; hiding the highlights now would spoil its flash.
  if (sequence_.IsPlaying()) return;
  SetAlpha(highlightWhite, 0);
  SetAlpha(highlightYellow, 0);
}

void TuftHealthBar::ShowValue(int value) {
  if (label) label->SetText(Format(labelFormat, value, healthMax_));
}

// Restores the original scale. Otherwise, the next hit would start from the enlarged scale.
void TuftHealthBar::RestoreScale() {
  if (const auto scale = std::exchange(innerScale_, {}); scale && inner) inner->Place().SetScale(*scale);
}

void TuftHealthBar::Set(int max, int current) {
  sequence_.Stop();
  RestoreScale();
  SetAlpha(highlightWhite, 0);
  SetAlpha(highlightYellow, 0);
  healthMax_ = max;
  for (const Ref<TuftSlider>& slider : {health, damage, highlightYellow}) {
    if (slider) slider->SetFill(Share(current, max));
  }
  ShowValue(healthValueUpdate_ = current);
}

void TuftHealthBar::Animate(int max, int current) {
  sequence_.Stop();  // the layers continue from their present values
  RestoreScale();
  SetAlpha(highlightWhite, whiteStartAlpha);
  SetAlpha(highlightYellow, yellowStartAlpha);
  healthMax_ = max;
  Sequence hit;
  // Each delay counts from the start of the hit, so the layers overlap instead of following one
  // another.
  const auto add = [&](const Tween& tween, const AnimationSettings& settings) {
    hit.At(settings.Delay, tween.Ease(settings.EaseType));
  };
  const auto fade = [&](const Ref<TuftSlider>& slider, const AnimationSettings& settings) {
    const Ref<Picture> picture = GraphicOf(slider);
    if (picture) add(picture->ColorTo(picture->Color().WithAlpha(0), settings.Duration), settings);
  };
  const auto slide = [&](const Ref<TuftSlider>& slider, const AnimationSettings& settings) {
    if (!slider) return;
    add(TweenTo(*slider, &TuftSlider::CurrentFill, &TuftSlider::SetCurrentFill, Share(current, max), settings.Duration),
        settings);
  };
  // Stores the rounded number, too: a hit stopped at 64.6 leaves 65, and the next one counts on
  // from there.
  const auto count = [this](double value) { ShowValue(healthValueUpdate_ = static_cast<int>(std::lround(value))); };
  if (inner) {
    innerScale_ = inner->Place().Scale();
    add(inner->Place().ScaleTo(maxScale, scaleSettings.Duration).Backwards(), scaleSettings);
  }
  fade(highlightWhite, whiteHighlightSettings);
  fade(highlightYellow, yellowHighlightSettings);
  slide(health, healthSettings);
  add(Change(healthValueUpdate_, current, healthSettings.Duration, count), healthSettings);
  slide(damage, damageSettings);
  slide(highlightYellow, damageSettings);
  // After a complete hit the scale is normal again. Forgetting it keeps a later Set from
  // overwriting a scale that other code has chosen since.
  hit.Call([this] { innerScale_.reset(); });
  sequence_ = hit.Play(this);
}

}  // namespace game
