#include "app/Finger.h"

#include "engine/platform/Autoplay.h"
#include "engine/platform/Window.h"

namespace app {
using engine::Input;

static constexpr float fastest = 2;  // screen widths per second

void Finger::Report(Input::Touch touch) const {
  const base::Vec2 screen = engine::Window::Size();
  Input::Report(touch, {place_.x * screen.x, place_.y * screen.y}, number_);
}

void Finger::Press(base::Vec2 place) {
  Release();
  place_ = place;
  isDown_ = true;
  Report(Input::Touch::Press);
}
void Finger::MoveTo(base::Vec2 place) {
  place_ = place;
  if (isDown_) Report(Input::Touch::Move);
}
void Finger::Release() {
  if (isDown_) Report(Input::Touch::Release);
  isDown_ = false;
}

FingerPlayer::FingerPlayer(float reactionSeconds, float errorDegrees, int seed)
    : reaction_(reactionSeconds), error_(errorDegrees), random_(seed) {}

void FingerPlayer::Move(Finger& finger, float seconds) {
  if (way_ == 0) return;
  if (wait_ > 0) {
    wait_ -= seconds;
  } else {
    Drag(finger, fastest * seconds);
  }
}

void FingerPlayer::Look() {
  if (way_ != 0 || !engine::Autoplay::FindWay) return;
  const engine::Autoplay::Way way = engine::Autoplay::FindWay();
  if (way.degrees == 0) return;
  way_ = (way.degrees + random_.Between(-error_, error_)) / way.degreesPerScreen;
  wait_ = reaction_;
}

void FingerPlayer::Drag(Finger& finger, float longest) {
  const float place = finger.Place().x, target = std::clamp(place + way_, 0.1f, 0.9f);
  if (!finger.IsDown()) return finger.Press({way_ > 0 ? 0.2f : 0.8f, 0.3f});
  if (target == place) return finger.Release();  // at the edge: lifts the finger to press again
  const float step = std::clamp(target - place, -longest, longest);
  finger.MoveTo({place + step, finger.Place().y});
  way_ -= step;
  if (std::abs(way_) < 0.001f) way_ = 0;
}

}  // namespace app
