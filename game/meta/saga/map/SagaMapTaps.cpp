#include "game/meta/saga/map/SagaMapTaps.h"

#include "engine/input/Pointer.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "game/meta/saga/map/SagaMapCameraController.h"
#include "game/meta/saga/map/SagaMapLevelObject.h"

namespace game {

void SagaMapTaps::OnFrame() {
  if (Pointer::WasPressed()) {
    pressed_ = Pointer::IsOverUi() || Pointer::TookOver() ? nullptr : FindUnderFinger();
    pressedLevel_ = pressed_ ? pressed_->levelObjectNumber : -1;
  }
  if (!Pointer::WasReleased() || Pointer::WasCancelled() || !pressed_) return;
  const auto camera = SagaMapCameraController::Instance();
  const bool hasHaltedMap = camera && camera->WasHalted();
  if (!hasHaltedMap && pressed_->levelObjectNumber == pressedLevel_) pressed_->HandleTap();
  pressed_ = nullptr;
}

// The nearest one, when several are in reach.
Ref<SagaMapLevelObject> SagaMapTaps::FindUnderFinger() const {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return nullptr;
  const Vec2 finger = Pointer::Position();
  Ref<SagaMapLevelObject> found;
  float least = 1;  // in reaches
  for (const Ref<SagaMapLevelObject>& level : All<SagaMapLevelObject>()) {
    const Vec3 place = level->Place().Position(), middle = camera->ToScreen(place);
    const Vec3 edge = camera->ToScreen(place + camera->Place().Right() * reach);
    const float off = (finger - Vec2{middle.x, middle.y}).Length() / std::max(edge.x - middle.x, 1.0f);
    if (middle.z < 0 || off > least) continue;
    least = off;
    found = level;
  }
  return found;
}

}  // namespace game
