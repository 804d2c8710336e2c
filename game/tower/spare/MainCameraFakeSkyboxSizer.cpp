#include "game/tower/spare/MainCameraFakeSkyboxSizer.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/platform/Device.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"

namespace game {

void MainCameraFakeSkyboxSizer::OnStart() {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const Transform& eye = camera->Place();
  const Vec2 screen = Device::ScreenSize();
  const float high = std::tan(camera->FieldOfView() * std::numbers::pi_v<float> / 360),
              wide = high * screen.x / std::max(screen.y, 1.0f);
  const Vec3 normal = Place().Up(), from = eye.Position();
  const auto onPlane = [&](float x, float y) {
    const Vec3 way = (eye.Forward() + eye.Right() * (x * wide) + eye.Up() * (y * high)).Normalized();
    const float toward = Dot(normal, way);
    return std::abs(toward) < 0.00001f ? from : from + way * (Dot(normal, Place().Position() - from) / toward);
  };
  const Vec3 lowLeft = onPlane(-1, -1), highLeft = onPlane(-1, 1), highRight = onPlane(1, 1), lowRight = onPlane(1, -1);
  const float across = std::max((lowLeft - lowRight).Length(), (highLeft - highRight).Length());
  const float along = std::max((lowLeft - highLeft).Length(), (highRight - lowRight).Length());
  Place().SetPosition((lowLeft + highLeft + highRight + lowRight) * 0.25f);
  Place().SetScale({across * baseScale + sizeOffset, 1, along * baseScale + sizeOffset});
}

}  // namespace game
