#include "game/home/sagamap/SagaMapTaps.h"

#include <algorithm>
#include <limits>

#include "engine/input/Pointer.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/home/sagamap/SagaMapCameraController.h"
#include "game/home/sagamap/SagaMapLevelObject.h"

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

// Distance of the finger from this position, as a multiple of `reach`.
float SagaMapTaps::DistanceTo(const Vec3& place) const {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return std::numeric_limits<float>::max();
  const Vec3 middle = camera->ToScreen(place), edge = camera->ToScreen(place + camera->Place().Right() * reach);
  if (middle.z < 0) return std::numeric_limits<float>::max();
  return (Pointer::Position() - Vec2{middle.x, middle.y}).Length() / std::max(edge.x - middle.x, 1.0f);
}

// The nearest level in reach. A chest counts as its level.
Ref<SagaMapLevelObject> SagaMapTaps::FindUnderFinger() const {
  Ref<SagaMapLevelObject> found;
  float least = 1;
  for (const Ref<SagaMapLevelObject>& level : All<SagaMapLevelObject>()) {
    float distance = DistanceTo(level->Place().Position());
    if (const Ref<GameObject> chest = level->ShownChest()) {
      distance = std::min(distance, DistanceTo(chest->Place().Position()));
    }
    if (distance > least) continue;
    least = distance;
    found = level;
  }
  return found;
}

}  // namespace game
