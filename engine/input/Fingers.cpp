#include "engine/input/Fingers.h"

#include <algorithm>

#include "engine/platform/Device.h"
#include "engine/ui/Interface.h"

namespace engine {

void Fingers::Report(Touch touch, base::Vec2 pixel, std::int64_t number) {
  reports_.push_back({touch, pixel, number});
  const auto ends = [](const Reported& report) {
    return report.touch == Touch::Release || report.touch == Touch::Cancel;
  };
  const auto first = std::find_if_not(reports_.rbegin(), reports_.rend(), ends).base();
  if (reports_.end() - first < 3) return;
  std::for_each(first, reports_.end(), [](Reported& report) { report.touch = Touch::Cancel; });
}

void Fingers::BeginFrame() {
  if (playing_->wasReleased && !playing_->wasCancelled) {
    hasLeft_ = true;
    for (Known& finger : fingers_) finger.rested = finger.latest;
  }
  for (Known& finger : fingers_) {
    finger.position = finger.latest;
    finger.wasPressed = finger.wasReleased = finger.wasCancelled = false;
  }
  changed_ = nullptr;
  tookOver_ = false;

  auto next = reports_.begin();
  while (next != reports_.end() && Apply(*next)) ++next;
  reports_.erase(reports_.begin(), next);

  hasLeft_ = hasLeft_ && (!playing_->isHeld || playing_->isOnUi);
  if (hasLeft_ && !changed_) LetAnotherTakeOver();
  makesRoom_ = makesRoom_ && playing_->Way() <= 0.04f;
}

bool Fingers::Apply(const Reported& report) {
  const bool isPress = report.touch == Touch::Press;
  const auto isIt = [&](const Known& finger) { return finger.isHeld && finger.number == report.number; };
  auto finger = std::ranges::find_if(fingers_, isIt);
  if (finger == fingers_.end() && isPress) finger = std::ranges::find(fingers_, false, &Known::isHeld);
  if (finger == fingers_.end()) return true;  // there were too many fingers, or the finger is already up
  if (report.touch != Touch::Move && changed_) return false;

  finger->latest = report.pixel;
  if (&*finger != changed_) finger->position = report.pixel;
  if (report.touch == Touch::Move) return true;
  changed_ = &*finger;
  if (isPress) ComeDown(*finger);
  finger->number = report.number;
  finger->isHeld = finger->wasPressed = isPress;
  finger->wasReleased = !isPress;
  finger->wasCancelled = report.touch == Touch::Cancel;
  return true;
}

// True at the left and right edge of the screen, where fingers lie that only hold the phone.
static bool IsAtSide(base::Vec2 pixel) {
  const float width = Device::ScreenSize().x;
  return std::min(pixel.x, width - pixel.x) < 0.03f * width;
}

void Fingers::ComeDown(Known& finger) {
  finger.rested = finger.position;
  finger.isOnUi = Interface::TakesTouchAt(finger.position);
  if (finger.isOnUi) tapping_ = &finger;
  const bool isFree = !playing_->isHeld || playing_->isOnUi || (makesRoom_ && !finger.isOnUi);
  if (!isFree) return;
  playing_ = &finger;
  makesRoom_ = !finger.isOnUi && IsAtSide(finger.position);
}

void Fingers::LetAnotherTakeOver() {
  const auto moves = [](const Known& finger) { return finger.isHeld && !finger.isOnUi && finger.Way() > 0.005f; };
  const auto next = std::ranges::find_if(fingers_, moves);
  if (next == fingers_.end()) return;
  changed_ = playing_ = &*next;
  next->position = next->rested;
  next->wasPressed = tookOver_ = makesRoom_ = true;
}

float Fingers::Known::Way() const { return (position - rested).Length() / Device::ScreenSize().x; }

const Fingers::Finger* Fingers::OnUi() const {
  return tapping_->isOnUi && (tapping_->isHeld || tapping_->wasReleased) ? tapping_ : nullptr;
}

}  // namespace engine
