/*
 * Sends a ray from the main camera through each corner of the screen to the plane of this object,
 * then centres the object on the four hits and scales it to their distances. This happens once, so
 * later camera movement or a new screen size has no effect.
 */
#include "spare/run/MainCameraFakeSkyboxSizer.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/Device.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"

namespace game {

void MainCameraFakeSkyboxSizer::OnStart() {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const Vec2 screen = Device::ScreenSize();
  const Vec3 normal = Place().Up(), from = camera->Place().Position();
  const auto onPlane = [&](float x, float y) {
    const Vec3 way = camera->Toward({x, y}).Normalized();
    const float toward = Dot(normal, way);
    // The distance along the ray is the gap along the normal divided by the ray's share in that
    // direction: -10 / -0.5 = 20. A ray almost parallel to the plane would divide by nearly zero,
    // so the camera's position is used.
    return std::abs(toward) < 0.00001f ? from : from + way * (Dot(normal, Place().Position() - from) / toward);
  };
  const Vec3 lowLeft = onPlane(0, 0), highLeft = onPlane(0, screen.y), highRight = onPlane(screen.x, screen.y),
             lowRight = onPlane(screen.x, 0);
  // If the plane is tilted towards the camera, opposite sides differ in length, and the longer one
  // is taken.
  const float across = std::max((lowLeft - lowRight).Length(), (highLeft - highRight).Length());
  const float along = std::max((lowLeft - highLeft).Length(), (highRight - lowRight).Length());
  Place().SetPosition((lowLeft + highLeft + highRight + lowRight) * 0.25f);
  Place().SetScale({across * baseScale + sizeOffset, 1, along * baseScale + sizeOffset});
}

}  // namespace game
