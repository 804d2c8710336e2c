#pragma once
#include <array>

#include "base/Maths.h"

namespace engine {

// What a camera sees: projects points, and tells what is outside the view. Only this folder uses it.
class CameraView {
 public:
  CameraView() = default;
  CameraView(base::Vec3 eye, const base::Rotation& rotation, float fieldOfView, float aspect, float farthest = 1000);

  base::Vec3 eye;
  base::Vec3 right = base::Vec3::Right, up = base::Vec3::Up, forward = base::Vec3::Forward;

  const std::array<float, 16>& ToClip() const { return toClip_; }  // in columns, as OpenGL reads it
  base::Vec3 ToScreen(base::Vec3 point) const;  // 0 to 1 from the lower left; z: distance, negative behind the camera
  base::Vec3 Toward(base::Vec2 part) const;     // the direction to this point of the screen; 0 to 1 from the lower left
  bool Sees(base::Vec3 center, float radius) const;

 private:
  static constexpr float nearest = 1;
  float farthest_ = 1000;
  float height_ = 1, width_ = 1;  // half the visible size at distance 1
  std::array<float, 16> toClip_{};
};

}  // namespace engine
