#include "base/Maths.h"

#include <cstdint>
#include <limits>
#include <string>

#include "base/Log.h"

namespace base {
namespace {
constexpr float degree = 3.14159265358979f / 180;

float Positive(float degrees) {
  const float turned = std::fmod(degrees, 360.0f);
  return turned < 0 ? turned + 360 : turned;
}
}  // namespace

float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }

Rotation Rotation::Around(Vec3 axis, float degrees) {
  const Vec3 unit = axis.Normalized();
  if (unit == Vec3()) return {};
  const float half = degrees * degree / 2, sine = std::sin(half);
  Rotation result;
  result.x_ = unit.x * sine;
  result.y_ = unit.y * sine;
  result.z_ = unit.z * sine;
  result.w_ = std::cos(half);
  return result;
}

Rotation Rotation::Euler(float x, float y, float z) {
  return Around(Vec3::Up, y) * Around(Vec3::Right, x) * Around(Vec3::Forward, z);
}

Rotation Rotation::Looking(Vec3 forward, Vec3 up) {
  const Vec3 front = forward.Normalized();
  if (front == Vec3()) return {};
  Vec3 right = Cross(up, front).Normalized();
  if (right == Vec3()) right = Cross(Vec3::Forward, front).Normalized();  // `forward` is parallel to `up`
  if (right == Vec3()) right = Vec3::Right;
  const Vec3 top = Cross(front, right);
  const float yaw = std::atan2(front.x, front.z) / degree;
  const float pitch = -std::asin(std::clamp(front.y, -1.0f, 1.0f)) / degree;
  const Rotation level = Euler(pitch, yaw, 0);
  const float roll = std::atan2(-Dot(top, level * Vec3::Right), Dot(top, level * Vec3::Up)) / degree;
  return level * Around(Vec3::Forward, roll);
}

Vec3 Rotation::ToEuler() const {
  const Vec3 front = *this * Vec3::Forward, top = *this * Vec3::Up, right = *this * Vec3::Right;
  const float pitch = std::asin(std::clamp(-front.y, -1.0f, 1.0f));
  if (std::abs(front.y) > 0.99999f) {  // straight up or down: yaw and roll have the same axis
    return {Positive(pitch / degree), Positive(std::atan2(-right.z, right.x) / degree), 0};
  }
  return {Positive(pitch / degree), Positive(std::atan2(front.x, front.z) / degree),
          Positive(std::atan2(right.y, top.y) / degree)};
}

Rotation Rotation::Inverse() const {
  Rotation result = *this;
  result.x_ = -x_;
  result.y_ = -y_;
  result.z_ = -z_;
  return result;
}

Rotation Rotation::Part(float fraction) const {
  const float side = w_ < 0 ? -1 : 1;
  const Vec3 axis = Vec3{x_, y_, z_} * side;
  return Around(axis, 2 * std::atan2(axis.Length(), w_ * side) / degree * fraction);
}

Rotation Rotation::operator*(const Rotation& b) const {
  Rotation result;
  result.x_ = w_ * b.x_ + x_ * b.w_ + y_ * b.z_ - z_ * b.y_;
  result.y_ = w_ * b.y_ - x_ * b.z_ + y_ * b.w_ + z_ * b.x_;
  result.z_ = w_ * b.z_ + x_ * b.y_ - y_ * b.x_ + z_ * b.w_;
  result.w_ = w_ * b.w_ - x_ * b.x_ - y_ * b.y_ - z_ * b.z_;
  const float length = std::sqrt(result.x_ * result.x_ + result.y_ * result.y_ + result.z_ * result.z_ +
                                 result.w_ * result.w_);  // keeps the length 1 over many small rotations
  result.x_ /= length;
  result.y_ /= length;
  result.z_ /= length;
  result.w_ /= length;
  return result;
}

Vec3 Rotation::operator*(Vec3 v) const {
  const Vec3 axis{x_, y_, z_};
  const Vec3 twice = Cross(axis, v) * 2;
  return v + twice * w_ + Cross(axis, twice);
}

Color Color::Hex(std::string_view text) {
  const std::string_view digits = text.starts_with('#') ? text.substr(1) : text;
  const bool known = digits.find_first_not_of("0123456789abcdefABCDEF") == std::string_view::npos;
  if (!known || (digits.size() != 6 && digits.size() != 8)) {
    LogWarning("'{}' is not a colour; white is used", text);
    return White;
  }
  const auto part = [&](std::size_t at) {
    return static_cast<float>(std::stoi(std::string(digits.substr(at, 2)), nullptr, 16)) / 255;
  };
  return {part(0), part(2), part(4), digits.size() == 8 ? part(6) : 1};
}

Vec3 Mix(Vec3 a, Vec3 b, float t) { return {Mix(a.x, b.x, t), Mix(a.y, b.y, t), Mix(a.z, b.z, t)}; }
Color Mix(Color a, Color b, float t) {
  return {Mix(a.r, b.r, t), Mix(a.g, b.g, t), Mix(a.b, b.b, t), Mix(a.a, b.a, t)};
}

int RoundToInt(double number) {
  if (std::isnan(number)) return 0;
  constexpr double low = std::numeric_limits<int>::min(), high = std::numeric_limits<int>::max();
  return static_cast<int>(std::clamp(std::nearbyint(number), low, high));
}

}  // namespace base
