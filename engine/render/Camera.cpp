#include "engine/render/Camera.h"

#include "engine/platform/Window.h"
#include "engine/render/CameraView.h"
#include "engine/scene/Transform.h"

namespace engine {

base::Ref<Camera> Camera::Main() { return First<Camera>(); }
float Camera::FieldOfView() const { return fieldOfView_; }
void Camera::SetFieldOfView(float degrees) { fieldOfView_ = degrees; }
void Camera::SetFarthest(float distance) { farthest_ = distance; }

CameraView Camera::Seen() const {
  const base::Vec2 size = Window::Size();
  return {Place().Position(), Place().Rotation(), fieldOfView_, size.x / size.y, farthest_};
}

base::Vec3 Camera::Toward(base::Vec2 pixel) const {
  const base::Vec2 size = Window::Size();
  return Seen().Toward({pixel.x / size.x, pixel.y / size.y});
}

base::Vec3 Camera::ToScreen(base::Vec3 worldPoint) const {
  const base::Vec2 size = Window::Size();
  const base::Vec3 part = Seen().ToScreen(worldPoint);
  return {part.x * size.x, part.y * size.y, part.z};
}

}  // namespace engine
