#include "game/run/controls/PlayerController.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/input/Pointer.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/render/Light.h"
#include "engine/scene/Transform.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/run/ball/mc.h"
#include "game/run/flow/GameManager.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/MainCamera.h"

namespace game {

// Returns the angle around the world's Y axis.
static float DegreesBetween(Vec3 from, Vec3 to) {
  const float turn = std::atan2(from.x * to.z - from.z * to.x, from.x * to.x + from.z * to.z);
  return -turn * 180 / std::numbers::pi_v<float>;
}

static float PointerX() { return Pointer::Position().x / std::max(Device::ScreenSize().x, 1.0f); }

void PlayerController::OnCreated() {
  initialCanRotate_ = canRotate;
  if (sunLight) initialLightRotation_ = sunLight->Place().LocalRotation();
}

void PlayerController::OnFrame() {
  const Ref<mc> ball = mc::Instance();
  const Ref<GameManager> game = GameManager::Instance();
  const float seconds = Clock::FrameTime();
  const bool runs = ball && ball->isActive && MainCamera::Instance() && game && game->playClicked;
  if (!runs || !canRotate || seconds <= 0) return ResetLastInput();
  Pointer::AwaitDrag();

  const bool pressed = Pointer::IsHeld();
  // Also counts the movement between the last frame and the end of the touch. For a flick, this can be half of the
  // movement.
  const bool hasLeft = isDragging_ && Pointer::WasReleased() && !Pointer::WasCancelled();
  float raw = 0, rest = 0;
  if (pressed || hasLeft) {
    const float x = PointerX();
    if (isDragging_ && !Pointer::WasPressed()) {
      raw = x - lastInputPosition_;
    } else if (!Pointer::TookOver()) {  // if another finger took over, it continues the drag
      rest = SmoothDelta(0, seconds);   // in long frames, smoothing keeps back up to a third of the last drag
      dragVelocity_ = 0;
    }
    lastInputPosition_ = x;
  }
  isDragging_ = pressed;
  previousDelta_ = rest + SmoothDelta(raw, seconds);
  if (!pressed && std::abs(dragVelocity_) < 0.00001f) dragVelocity_ = 0;
  Rotate(previousDelta_ * rotationSpeed * Config<PlayerControlls>().sensitivty);
}

// Smooths the movement with an exponential filter. The view therefore continues to turn a little after the drag.
float PlayerController::SmoothDelta(float raw, float seconds) {
  const float fastest = 1 / std::max(minimumDragSmoothingTime, 0.001f);
  const float wanted = Config<PlayerControlls>().damping;
  const float rate = wanted > 0 && wanted < fastest ? wanted : fastest;
  const float change = (raw / seconds - dragVelocity_) * (1 - std::exp(-rate * seconds));
  dragVelocity_ += change;
  return raw - change / rate;
}

void PlayerController::Rotate(float degrees) {
  const Ref<Base> tower = Base::Instance();
  if (!canRotate || !tower) return;
  const Vec3 axis = tower->Place().Position();
  if (const Ref<mc> ball = Expected<mc>()) {
    const Vec3 center{axis.x, Place().Position().y, axis.z};
    const Vec3 now = ball->Place().Position() - center;
    const float heldBack = ballDirection_ ? DegreesBetween(now, *ballDirection_) : 0;
    ball->Place().SetPosition(center + Rotation::Yaw(heldBack) * now);
    ball->Place().Orbit(center, Vec3::Up, degrees);
    // if this component is disabled, other code moves the ball
    if (IsAwake()) ballDirection_ = ball->Place().Position() - center;
  }
  if (const Ref<MainCamera> camera = Expected<MainCamera>()) camera->Orbit(axis, degrees);
  if (!Config<GraphicSettingsConfig>().dynamicSunlight && HasOwnSun()) sunLight->Place().Turn(Vec3::Up, degrees);
}

bool PlayerController::HasOwnSun() const { return sunLight && !sunLight->Place().FindAbove<MainCamera>(); }

float PlayerController::GetLastDeltaDrag() const { return canRotate ? previousDelta_ : 0; }

void PlayerController::ResetLastInput() {
  dragVelocity_ = previousDelta_ = 0;
  isDragging_ = false;
  lastInputPosition_ = PointerX();
  ballDirection_.reset();
}

void PlayerController::OnDisabled() { ResetLastInput(); }
void PlayerController::OnFocus(bool focused) {
  if (!focused) ResetLastInput();
}

void PlayerController::ResetForNewLevel() {
  ResetLastInput();
  canRotate = false;
  if (HasOwnSun()) sunLight->Place().SetLocalRotation(initialLightRotation_);
}

void PlayerController::ResumeAfterLevelTransition() {
  ResetLastInput();
  canRotate = initialCanRotate_;
}

}  // namespace game
