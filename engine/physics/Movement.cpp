#include "engine/physics/Movement.h"

#include <numbers>

namespace engine {
using base::Rotation;
using base::Vec3;

namespace {
constexpr float degree = std::numbers::pi_v<float> / 180;

Vec3 Flat(Vec3 v) { return {v.x, 0, v.z}; }
float YawBetween(Vec3 from, Vec3 to) {
  return std::atan2(to.x * from.z - from.x * to.z, from.x * to.x + from.z * to.z) / degree;
}
Matrix Turned(const Matrix& pose, Vec3 center, float degrees) {
  const Rotation turn = Rotation::Yaw(degrees);
  return {turn * pose.x, turn * pose.y, turn * pose.z, center + turn * (pose.origin - center)};
}
}  // namespace

Arc::Arc(Vec3 from, Vec3 to) : radius_(Flat(from).Length()), outward_(Flat(to).Length() - radius_) {
  if (std::min(radius_, radius_ + outward_) < 0.1f) {
    across_ = Flat(to - from);
    outward_ = 0;
  } else {
    degrees_ = YawBetween(from, to);
  }
}
float Arc::Length() const {
  return std::abs(degrees_) * degree * std::max(radius_, radius_ + outward_) + std::abs(outward_) + across_.Length();
}
Vec3 Arc::Next(Vec3 place, float share) const {
  return Rotation::Yaw(degrees_ * share) * place + (Flat(place).Normalized() * outward_ + across_) * share;
}

Movement::Movement(const Matrix& from, const Matrix& to) : from_(from) {
  const bool useX = Flat(from.x).Length() > Flat(from.z).Length();
  degrees_ = useX ? YawBetween(from.x, to.x) : YawBetween(from.z, to.z);
  if (std::abs(degrees_) < 0.1f) {
    degrees_ = 0;
  } else {  // the only point that this rotation does not move
    const Vec3 rest = Flat(to.origin - Rotation::Yaw(degrees_) * from.origin);
    center_ = (rest + Vec3{rest.z, 0, -rest.x} * (1 / std::tan(degrees_ * degree / 2))) * 0.5f;
  }
  straight_ = Turned(to, center_, -degrees_);
}

Matrix Movement::PoseAt(float share) const {
  const auto mix = [share](Vec3 a, Vec3 b) { return a + (b - a) * share; };
  return Turned({mix(from_.x, straight_.x), mix(from_.y, straight_.y), mix(from_.z, straight_.z),
                 mix(from_.origin, straight_.origin)},
                center_, degrees_ * share);
}

Vec3 Movement::LastWay(Vec3 point, float share) const {
  const Vec3 before = center_ + Rotation::Yaw(-degrees_ * share) * (point - center_);
  return point - before + (straight_.origin - from_.origin) * share;
}

float Movement::Length(Vec3 point) const {
  return std::abs(degrees_) * degree * Flat(point - center_).Length() + (straight_.origin - from_.origin).Length();
}

}  // namespace engine
