#include "game/meta/saga/map/SagaMapTouchManager.h"

#include "engine/input/Pointer.h"

namespace game {
constexpr float dragPixels = 30;

void SagaMapTouchManager::OnFrame() {
  if (Pointer::WasCancelled()) {
    touchDeltaPositionScreen = {};  // else the map would go on by itself
  } else if (Pointer::WasReleased()) {
    if (touchDown) InputEnded();
  } else if (Pointer::WasPressed()) {
    touchDown = !Pointer::IsOverUi();
    if (touchDown) InputBegan(Pointer::Position());
  } else if (Pointer::IsHeld() && touchDown) {
    InputMoved(Pointer::Position());
  }
}

// Another screen may come under the finger, whose release is not heard here.
void SagaMapTouchManager::OnDisabled() {
  if (touchDown) InputEnded();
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
