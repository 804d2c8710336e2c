#include "game/home/sagamap/SagaMapTouchManager.h"

#include "engine/input/Pointer.h"
#include "engine/platform/Device.h"

namespace game {
constexpr float dragPixels = 30;

void SagaMapTouchManager::OnFrame() {
  if (Pointer::WasCancelled()) {
    touchDeltaPositionScreen = {};  // otherwise the map would scroll on
  } else if (Pointer::WasReleased()) {
    if (!touchDown) return;
    InputMoved(Pointer::Position());  // a flick may end before the next frame, and must not count as a tap
    InputEnded();
  } else if (Pointer::WasPressed()) {
    touchDown = !Pointer::IsOverUi();
    if (touchDown) InputBegan(Pointer::Position());
  } else if (Pointer::IsHeld() && touchDown) {
    InputMoved(Pointer::Position());
  }
}

// Ends the touch: another screen may cover the map, and take the release.
void SagaMapTouchManager::OnDisabled() {
  if (touchDown) InputEnded();
}

Vec2 SagaMapTouchManager::ScreenScale(Vec2 pixels) {
  const Vec2 screen = Device::ScreenSize();
  return {pixels.x / std::max(screen.x, 1.0f), pixels.y / std::max(screen.y, 1.0f)};
}

void SagaMapTouchManager::InputBegan(Vec2 position) {
  touchInitialPositionScreen = touchPositionScreen = lastPositionScreen_ = position;
  touchMoved = false;
  onTouchBegan.Raise();
}

void SagaMapTouchManager::InputMoved(Vec2 position) {
  touchPositionScreen = position;
  touchDeltaPositionScreen = position - lastPositionScreen_;
  lastPositionScreen_ = position;
  if (Distance() > dragPixels) touchMoved = true;
}

void SagaMapTouchManager::InputEnded() {
  touchDown = false;
  lastPositionScreen_ = touchDeltaPositionScreen = touchInitialPositionScreen = touchPositionScreen = {};
  onTouchEnded.Raise();
}

}  // namespace game
