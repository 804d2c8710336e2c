#include "game/master/run/InputControl.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/input/Pointer.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/tween/Tween.h"

namespace game {

void InputControl::Remember(float step) {
  if (steps == _speedHistory.size()) {
    std::rotate(_speedHistory.begin(), _speedHistory.begin() + 1, _speedHistory.end());
    --steps;
  }
  _speedHistory[steps++] = step;
}

void InputControl::Drag() {
  const Vec2 finger = Pointer::Position();
  const float width = std::max(Device::ScreenSize().x, 1.0f), way = finger.x - _startPos.x;
  const float pixels = std::min(std::abs(way), _maxRotSpeed);
  if (Pointer::WasPressed()) isOnTower = !Pointer::IsOverUi();
  if (!isOnTower) return;
  lastDrag = Pointer::IsHeld() && !Pointer::WasPressed() ? way / width : 0;
  if (Pointer::WasPressed()) {
    _currentAngleSpeed = 0;
    steps = 0;
    _startPos = finger;
  } else if (Pointer::IsHeld()) {
    _currentAngleSpeed = 0;
    const float step = -std::copysign(pixels, way) / width * _rotateSpeed;
    Remember(pixels / width > _minSwipeDistX ? step : 0);
    _currentAngle += step * static_cast<float>(direction);
    _startPos = finger;
  } else if (Pointer::WasReleased() && pixels > _minSwipeDistX) {
    constexpr float glide = 6;
    const float swipe = std::accumulate(_speedHistory.begin(), _speedHistory.begin() + static_cast<long>(steps), 0.0f);
    _currentAngleSpeed = swipe * glide * static_cast<float>(direction);
    _startPos = finger;
  }
}

Rotation InputControl::UpdateInput() {
  if (IsInputEnabled) Drag();
  constexpr float braking = 5;
  const float seconds = Clock::SmoothedFrameTime();
  _currentAngleSpeed -= _currentAngleSpeed * std::clamp(braking * seconds, 0.0f, 1.0f);
  _currentAngle += seconds * _currentAngleSpeed;
  return Rotation::Yaw(_currentAngle);
}

void InputControl::UpdateCurrentAngle(float angle) {
  Change(_currentAngle, angle, 0.5f, [this](double now) { _currentAngle = static_cast<float>(now); }).Play(this);
}

}  // namespace game
