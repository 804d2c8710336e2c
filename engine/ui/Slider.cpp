#include "engine/ui/Slider.h"

#include <algorithm>
#include <utility>

#include "engine/tween/Motion.h"
#include "engine/ui/Moulded.h"

namespace engine {

void Slider::SetValue(float value) {
  value = std::clamp(value, 0.0f, maximum_);
  if (std::exchange(value_, value) == value) return;
  Repaint();
  Changed.Raise(value);
}
void Slider::SetMaximum(float maximum) {
  maximum_ = std::max(maximum, 0.0f);
  Repaint();
  SetValue(value_);
}
void Slider::SetInset(float inset) {
  inset_ = inset;
  Repaint();
}

void Slider::Paint(Brush& brush, base::Vec2 size) {
  const float share = maximum_ > 0 ? value_ / maximum_ : 0;
  painter_ ? painter_(brush, size, share) : Moulded(brush).Bar({}, size, share, inset_);
}
void Slider::OnPress(base::Vec2 point) {
  before_ = value_;
  Follow(point);
}
void Slider::Follow(base::Vec2 point) {
  const float inside = std::max(Area().Size().x - 2 * inset_, 1.0f);
  SetValue(std::clamp((point.x - inset_) / inside, 0.0f, 1.0f) * maximum_);
}

void Toggle::SetOn(bool on) {
  on_ = on;
  StopTweens(this);
  SetKnob(on ? 1.0f : 0.0f);
}
void Toggle::SetKnob(float place) {
  knob_ = place;
  Repaint();
}
void Toggle::OnRelease(base::Vec2, bool inside) {
  if (!inside || !interactable_) return;
  on_ = !on_;
  StopTweens(this);
  TweenTo(*this, &Toggle::Knob, &Toggle::SetKnob, on_ ? 1.0f : 0.0f, 0.2f).Ease(Ease::OutCubic).InRealTime().Play(this);
  Changed.Raise(on_);
}
void Toggle::Paint(Brush& brush, base::Vec2 size) {
  painter_ ? painter_(brush, size, knob_) : Moulded(brush).Toggle({}, size, knob_);
}

}  // namespace engine
