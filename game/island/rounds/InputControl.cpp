/*
 * Turns finger movements into the tower's angle and lets it glide after a release. While the
 * finger is held, Drag turns the tower directly and Remember stores the latest steps; on release,
 * their sum becomes currentAngleSpeed_. UpdateInput then brakes this speed and adds it to the
 * angle, also while input is disabled.
 */
#include "game/island/rounds/InputControl.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/input/Pointer.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/tween/Tween.h"

namespace game {

// A long frame counts as several, so that the tower glides equally far at any frame rate.
void InputControl::Remember(float part) {
  // A frame of 1/30 s counts as two steps with half the movement each.
  const int steps = std::max(RoundToInt(Clock::RealFrameTime() * 60), 1);
  part /= static_cast<float>(steps);
  for (int i = 0; i < steps; ++i) {
    // When the history is full, the oldest step drops out, so only the end of a swipe decides the
    // glide.
    if (steps_ == speedHistory_.size()) {
      std::rotate(speedHistory_.begin(), speedHistory_.begin() + 1, speedHistory_.end());
      --steps_;
    }
    speedHistory_[steps_++] = std::abs(part) > minSwipeDistX ? -part * rotateSpeed : 0;
  }
}

void InputControl::Follow(float part) { currentAngle_ -= part * rotateSpeed * static_cast<float>(direction); }

void InputControl::Touch() {
  // Decided only at the press, so a drag that leaves the tower or crosses a button keeps its role
  // until the next press.
  if (Pointer::WasPressed()) isOnTower_ = !leavesButtons || !Pointer::IsOverUi();
}

void InputControl::Drag() {
  const Vec2 finger = Pointer::Position();
  const float width = std::max(Device::ScreenSize().x, 1.0f), way = finger.x - startPos_.x;
  const float pixels = std::min(std::abs(way), maxRotSpeed);
  Touch();
  Pointer::AwaitDrag();  // a swipe that begins on a button does not press it
  if (!isOnTower_) return;
  // Uses the uncapped movement. It is 0 in the frame of the press, as startPos_ may still belong
  // to an earlier position.
  lastDrag_ = Pointer::IsHeld() && !Pointer::WasPressed() ? way / width : 0;
  const float part = std::copysign(pixels, way) / width;
  if (Pointer::WasPressed()) {
    currentAngleSpeed_ = 0;
    steps_ = 0;
    startPos_ = finger;
  } else if (Pointer::IsHeld()) {
    currentAngleSpeed_ = 0;
    Remember(part);
    Follow(part);
    // Moves on by the full distance even if the cap applied, so the excess is dropped and not
    // caught up in the next frame.
    startPos_ = finger;
  } else if (Pointer::WasReleased() && pixels > minSwipeDistX) {
    constexpr float glide = 6;
    const float swipe = std::accumulate(speedHistory_.begin(), speedHistory_.begin() + static_cast<long>(steps_), 0.0f);
    // Four steps of 0.02 screen widths give 4 * -10 = -40 degrees, and so a speed of -240 degrees
    // per second for direction 1.
    currentAngleSpeed_ = swipe * glide * static_cast<float>(direction);
    Follow(part);  // includes the movement before the release
    startPos_ = finger;
  }
}

void InputControl::Ignore() {
  Touch();
  startPos_ = Pointer::Position();  // a resting finger continues from here
  steps_ = 0;
}

void InputControl::LetGo() {
  // Ignore alone would let the tower glide on, so the speed is cleared as well.
  Ignore();
  currentAngleSpeed_ = 0;
}

Rotation InputControl::UpdateInput() {
  IsInputEnabled ? Drag() : Ignore();
  constexpr float braking = 5;
  const float seconds = Clock::SmoothedFrameTime();
  // The limit of 1 lets a very long frame stop the glide but never reverse it. At 1/60 s, a
  // twelfth of the speed is lost per frame.
  currentAngleSpeed_ -= currentAngleSpeed_ * std::clamp(braking * seconds, 0.0f, 1.0f);
  currentAngle_ += seconds * currentAngleSpeed_;
  return Rotation::Yaw(currentAngle_);
}

void InputControl::UpdateCurrentAngle(float angle) {
  Change(currentAngle_, angle, 0.5f, [this](double now) { currentAngle_ = static_cast<float>(now); }).Play(this);
}

}  // namespace game
