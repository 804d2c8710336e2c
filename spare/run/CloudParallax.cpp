/*
 * Places a cloud layer in each late frame from the camera's height alone, so no error can build up
 * over time, and destroys the object at creation if the configuration has no clouds.
 */
#include "spare/run/CloudParallax.h"

#include <cmath>

#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/LookConfigs.h"

namespace game {

void CloudParallax::OnCreated() {
  authored_ = Place().LocalPosition();
  if (!Config<ImprovedGraphicsConfig>().UseClouds()) Object().Destroy();
}

void CloudParallax::OnLateFrame() {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const float scrolled = -camera->Place().Position().y * scrollPerYUnit;
  // floor keeps the fraction from 0 up to 1, also for negative values: with the default fields, a
  // camera at y = -250 gives 2.5 and an offset of 50, and one at y = 30 gives -0.3 and an offset
  // of 70.
  Place().SetLocalPosition(authored_ + Vec3{0, (scrolled - std::floor(scrolled)) * height, 0});
}

}  // namespace game
