/*
 * Turns one touch into a tap, a swipe or neither, while passing its movement to the touch camera.
 * OnPress resets the state, OnDrag updates it, and OnRelease raises the events.
 */
#include "game/world/map/WorldV3MapInputController.h"

#include "engine/input/Pointer.h"
#include "game/world/map/WorldV3CameraController.h"

namespace game {

static float Squared(Vec2 way) { return way.x * way.x + way.y * way.y; }

void WorldV3MapInputController::OnPress(Vec2 point) {
  downPosition_ = point;
  isTap_ = Pointer::WasPressed();  // false for a drag that began on a mark
  swiped_ = {};
  if (const auto touch = camera->Get<WorldV3TouchCamera>(); touch->IsEnabled()) touch->Press(Pointer::Position());
}
void WorldV3MapInputController::OnDrag(Vec2 point, Vec2) {
  swiped_ = point - downPosition_;
  // Compares squares to avoid a root: by default 576 means 24 units. Moving by (20, 15) gives 625
  // and ends the tap, even if the finger returns.
  if (Squared(swiped_) > maxDistanceForTap) isTap_ = false;
  camera->Get<WorldV3TouchCamera>()->Drag(Pointer::Position());
}
void WorldV3MapInputController::OnRelease(Vec2, bool) {
  const auto touch = camera->Get<WorldV3TouchCamera>();
  touch->Release();
  const auto point = touch->PointUnder(Pointer::Position());
  if (isTap_ && point) Click.Raise(*point);
  if (Squared(swiped_) >= minDistanceForSwipe) Swipe.Raise(swiped_.x < 0 ? 1 : -1);
}
void WorldV3MapInputController::OnTouchCancelled() { camera->Get<WorldV3TouchCamera>()->Release(); }

}  // namespace game
