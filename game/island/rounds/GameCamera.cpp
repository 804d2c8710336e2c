/*
 * Places the second mode's camera late in each frame, from a followed height, a fixed x and a
 * shake offset. The height can only sink while following; MoveTo is the way to raise it, and
 * slides and resets go through it. The Shaking routine only writes offsetVector_, and OnLateFrame
 * adds it to the position. Because x is rewritten from positionX_ in each late frame, a move that
 * bypasses MoveTo would lose its x.
 */
#include "game/island/rounds/GameCamera.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/Random.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/common/helpers/PerlinNoise.h"
#include "game/run/ball/BallVisualMotion.h"

namespace game {
namespace {
constexpr float distance = -50, towerHeight = 35.4f;
constexpr Vec3 towerTilt = {33, 0, 0};
}  // namespace

void GameCamera::OnStart() {
  CacheTargetTransform();
  SetCameraBaseRotation();
}

void GameCamera::SetTarget(Ref<GameObject> object) {
  target = object;
  CacheTargetTransform();
}

// Follows the visible ball, which is interpolated between physics steps.
void GameCamera::CacheTargetTransform() {
  targetTransform_ = target ? Ref<Transform>(target->Place()) : nullptr;
  const Ref<BallVisualMotion> seen = target ? target->Get<BallVisualMotion>() : nullptr;
  // Without a visible root, the camera stays with the transform of the target itself.
  if (seen && seen->visualRoot) targetTransform_ = seen->visualRoot;
}

void GameCamera::SetCameraBaseRotation() {
  baseEuler_ = towerTilt;
  Place().SetRotation(Rotation::Euler(baseEuler_.x, baseEuler_.y, baseEuler_.z));
}

void GameCamera::FitScreen() {
  const Ref<Camera> camera = Get<Camera>();
  if (!camera || fieldOfView <= 0) return;
  constexpr float usualShape = 16.0f / 9, degree = std::numbers::pi_v<float> / 180;
  constexpr float topDepth = 5;  // distance below the top at which the normal field of view is reached
  const Vec2 screen = Device::ScreenSize();
  const float shape = screen.y / std::max(screen.x, 1.0f);
  // 0 at the tower's top and 1 from 5 units below it: at a height of 32.9, it is 0.5 and the two
  // fields of view are mixed equally.
  const float down = std::clamp((towerHeight - Place().Position().y) / topDepth, 0.0f, 1.0f);
  // Works with tangents of half angles, because the visible extent grows with the tangent and not
  // with the angle. A screen of 1080 x 2160 has the shape 2, so its tangent grows by 2 / (16/9) =
  // 1.125. The larger of the two needs wins, so the wide view at the top and a tall screen do not
  // add up.
  const float half = std::max(std::tan(fieldOfView / 2 * degree) * std::max(shape / usualShape, 1.0f),
                              std::tan(Mix(std::max(fieldOfViewAtTop, fieldOfView), fieldOfView, down) / 2 * degree));
  camera->SetFieldOfView(2 * std::atan(half) / degree);
}

void GameCamera::OnLateFrame() {
  FitScreen();
  // Takes out the shake of the previous frame first; otherwise the offsets would pile up, and an
  // upward or downward jolt would shift the followed height for good.
  const float height = Place().Position().y - shownOffset_.y;
  // With a target at 10, the camera wants 29.5; if it is already at 28, it stays there.
  const float wanted = targetTransform_ ? std::min(targetTransform_->Position().y + yOffset, height) : height;
  shownOffset_ = offsetVector_;
  Place().SetPosition(Vec3{positionX_, wanted, distance} + shownOffset_);
}

void GameCamera::ResetPosition() { MoveTo({positionX_, towerHeight, distance}); }

void GameCamera::MoveTo(Vec3 position) {
  positionX_ = position.x;
  // The new position contains no shake, so there is nothing for the next late frame to subtract.
  shownOffset_ = {};
  Place().SetPosition(position);
}

void GameCamera::SetPositionX(float x, float seconds) {
  const bool atBase = x == BaseX;
  // Earlier tweens must end first, or two of them would write the same position or rotation.
  slide_.Stop();
  turn_.Stop();
  const auto move = [this](Transform&, Vec3 position) { MoveTo(position); };
  // The island is viewed level from height 0, the shop and the tower from the tower's top with a
  // tilt.
  slide_ =
      TweenTo(Place(), &Transform::Position, move, Vec3{x, atBase ? 0 : towerHeight, distance}, seconds).Play(this);
  const Vec3 tilt = atBase ? Vec3{} : towerTilt;
  turn_ = Place().TurnTo(Rotation::Euler(tilt.x, tilt.y, tilt.z), seconds).Play(this);
}

void GameCamera::Shake(float seconds, float frequency, float amplitudeFactor) {
  shake_.Stop();
  shake_ = StartRoutine(Shaking(seconds, frequency, amplitudeFactor));
}

Routine GameCamera::Shaking(float seconds, float frequency, float amplitudeFactor) {
  // The random row gives each shake another path. The strength is squared, so a factor of 0.5
  // shakes with only 0.25.
  const float row = Random::OfDecoration().Between(1.0f, 500.0f), strength = amplitudeFactor * amplitudeFactor;
  for (float part = 0; part < 1;) {
    // The lower limit keeps a duration of 0 from dividing by zero; such a shake ends almost at
    // once.
    part += Clock::FrameTime() / std::max(seconds, 0.001f);
    const float fading = strength * std::max(1 - part, 0.0f);
    offsetVector_.x = (PerlinNoise(part * frequency + 100, row) - 0.5f) * fading * 3;
    offsetVector_.y = (PerlinNoise(part * frequency + 200, row) - 0.5f) * fading;
    co_await NextFrame();
  }
  offsetVector_ = {};
}

}  // namespace game
