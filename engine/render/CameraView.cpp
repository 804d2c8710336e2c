#include "engine/render/CameraView.h"

#include <numbers>

namespace engine {
using base::Vec3;

CameraView::CameraView(Vec3 from, const base::Rotation& rotation, float fieldOfView, float aspect, float farthest)
    : eye(from),
      right(rotation * Vec3::Right),
      up(rotation * Vec3::Up),
      forward(rotation * Vec3::Forward),
      farthest_(farthest) {
  height_ = std::tan(fieldOfView * std::numbers::pi_v<float> / 360);
  width_ = height_ * aspect;
  const Vec3 x = right * (1 / width_), y = up * (1 / height_);
  const float depth = (farthest + nearest) / (farthest - nearest);
  const float shift = -2 * farthest * nearest / (farthest - nearest);
  toClip_ = {x.x,
             y.x,
             forward.x * depth,
             forward.x,
             x.y,
             y.y,
             forward.y * depth,
             forward.y,
             x.z,
             y.z,
             forward.z * depth,
             forward.z,
             -Dot(x, from),
             -Dot(y, from),
             shift - Dot(forward, from) * depth,
             -Dot(forward, from)};
}

Vec3 CameraView::ToScreen(Vec3 point) const {
  const Vec3 seen = point - eye;
  const float distance = Dot(seen, forward);
  const float scale = distance == 0 ? 0 : 0.5f / distance;
  return {0.5f + Dot(seen, right) * scale / width_, 0.5f + Dot(seen, up) * scale / height_, distance};
}

Vec3 CameraView::Toward(base::Vec2 part) const {
  return forward + right * ((part.x * 2 - 1) * width_) + up * ((part.y * 2 - 1) * height_);
}

bool CameraView::Sees(Vec3 center, float radius) const {
  const Vec3 seen = center - eye;
  const float distance = Dot(seen, forward);
  if (distance < nearest - radius || distance > farthest_ + radius) return false;
  const auto inside = [&](float sideways, float half) {
    return std::abs(sideways) - distance * half <= radius * std::sqrt(1 + half * half);
  };
  return inside(Dot(seen, right), width_) && inside(Dot(seen, up), height_);
}

}  // namespace engine
