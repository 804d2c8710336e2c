#include "game/run/ball/TrailCurveUtility.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace game {
namespace {
constexpr float radian = std::numbers::pi_v<float> / 180;

// Returns the angle of a chord in degrees.
float ChordAngle(float chord, float radius) {
  return 2 * std::asin(std::clamp(chord / (2 * radius), 0.0f, 1.0f)) / radian;
}

// Uses double: the sums along a path are large, but only their small differences matter. With float, the trail would
// tremble.
struct ExactVec3 {
  double x = 0, y = 0, z = 0;
  friend ExactVec3 operator+(ExactVec3 a, ExactVec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend ExactVec3 operator-(ExactVec3 a, ExactVec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  friend ExactVec3 operator*(ExactVec3 a, double f) { return {a.x * f, a.y * f, a.z * f}; }
};
ExactVec3 Exact(Vec3 v) { return {v.x, v.y, v.z}; }
Vec3 Rounded(ExactVec3 v) { return {static_cast<float>(v.x), static_cast<float>(v.y), static_cast<float>(v.z)}; }

// Returns the integral of a path up to a distance along it, relative to its first point.
class PathSum {
 public:
  explicit PathSum(std::span<const Vec3> points) : path_(points) {}
  ExactVec3 UpTo(double distance) {  // each call needs at least the distance of the call before
    while (segment_ + 2 < path_.size() && start_ + Length() <= distance) {
      sum_ = sum_ + Middle(Length()) * Length();
      start_ += Length();
      ++segment_;
    }
    const double rest = std::clamp(distance - start_, 0.0, Length());
    return sum_ + Middle(rest) * rest;
  }

 private:
  double Length() const { return (path_[segment_ + 1] - path_[segment_]).Length(); }
  ExactVec3 Middle(double of) const {  // middle of the first part of the segment
    const ExactVec3 from = Exact(path_[segment_]), whole = Exact(path_[segment_ + 1]) - from;
    return from - Exact(path_[0]) + whole * (Length() > 0 ? of / Length() / 2 : 0);
  }

  std::span<const Vec3> path_;
  std::size_t segment_ = 0;
  double start_ = 0;
  ExactVec3 sum_;
};
}  // namespace

float TrailCurveUtility::AngleAround(Vec3 center, Vec3 point) {
  return std::atan2(point.z - center.z, point.x - center.x) / radian;
}

Vec3 TrailCurveUtility::FollowOrbit(float& angle, float& angularVelocity, Vec3 target, Vec3 center, float deadZone,
                                    float smoothTime, float maxOffset, float seconds) {
  const float radius = std::hypot(target.x - center.x, target.z - center.z);
  if (radius < 0.0001f) {
    angularVelocity = 0;
    return target;
  }
  const float wanted = AngleAround(center, target), dead = ChordAngle(std::max(deadZone, 0.0f), radius);
  const float soft = std::max(ChordAngle(std::max(deadZone + 0.05f, maxOffset), radius) - dead, 0.00001f);
  float behind = std::remainder(wanted - angle, 360.0f);

  const int steps = std::clamp(static_cast<int>(std::ceil(seconds * 120)), 1, 120);
  const float step = std::max(seconds, 0.0f) / static_cast<float>(steps);
  const float pull = 2 / std::max(smoothTime, 0.001f), decay = std::exp(-pull * step);
  for (int i = 0; i < steps; ++i) {
    if (std::abs(behind) <= dead) angularVelocity = 0;
    if (std::abs(behind) <= dead || step <= 0) break;
    const float side = behind >= 0 ? 1.0f : -1.0f;
    float far = side * behind - dead, speed = side * angularVelocity;  // `far`: distance to the edge of the dead zone
    const float moved = (speed - pull * far) * step;
    far = smoothTime > 0 ? decay * (far - moved) : 0;
    speed = decay * (speed - pull * moved);
    if (far <= 0) far = speed = 0;
    const float strain = std::tanh(far / soft);
    behind = side * (dead + soft * strain);
    angularVelocity = side * speed * (1 - strain * strain);
  }
  angle = wanted - behind;
  return {center.x + radius * std::cos(angle * radian), target.y, center.z + radius * std::sin(angle * radian)};
}

TrailCurveUtility::Tangents TrailCurveUtility::GetTangents(Vec3 before, Vec3 from, Vec3 to, Vec3 after) {
  const auto root = [](Vec3 way) { return std::max(std::sqrt(way.Length()), 0.0001f); };
  const float d0 = root(from - before), d1 = root(to - from), d2 = root(after - to);
  return {((to - from) * (1 / d1) + (from - before) * (1 / d0) - (to - before) * (1 / (d0 + d1))) * d1,
          ((after - to) * (1 / d2) + (to - from) * (1 / d1) - (after - from) * (1 / (d1 + d2))) * d1};
}

Vec3 TrailCurveUtility::Evaluate(Vec3 from, Vec3 to, const Tangents& tangents, float t) {
  const float t2 = t * t, t3 = t2 * t;
  return from * (2 * t3 - 3 * t2 + 1) + tangents.start * (t3 - 2 * t2 + t) + to * (3 * t2 - 2 * t3) +
         tangents.end * (t3 - t2);
}

void TrailCurveUtility::AnchorHead(std::span<Vec3> points, Vec3 origin) {
  if (points.empty()) return;
  const Vec3 way = origin - points.front();
  for (Vec3& point : points) point += way;
  points.front() = origin;
}

void TrailCurveUtility::SmoothPath(std::span<const Vec3> path, float radius, std::vector<Vec3>& smoothed) {
  smoothed.assign(path.begin(), path.end());
  if (path.size() < 3 || radius <= 0) return;
  double whole = 0, distance = 0;
  for (std::size_t i = 1; i < path.size(); ++i) whole += (path[i] - path[i - 1]).Length();
  PathSum low(path), high(path);
  for (std::size_t i = 1; i + 1 < path.size(); ++i) {
    distance += (path[i] - path[i - 1]).Length();
    const double reach = std::min({distance, whole - distance, static_cast<double>(radius)});
    if (reach < 0.000005) continue;
    const ExactVec3 around = high.UpTo(distance + reach) - low.UpTo(distance - reach);
    const Vec3 middle = Rounded(Exact(path[0]) + around * (1 / (2 * reach)));
    const float share = static_cast<float>(reach) / radius;
    smoothed[i] = Mix(path[i], middle, share * share * (3 - 2 * share));
  }
}

void TrailCurveUtility::RenderCurve(std::span<const Vec3> path, float step, float greatestLength,
                                    std::vector<Vec3>& curve) {
  curve.clear();
  if (path.size() < 2) return;
  curve.push_back(path.back());
  float length = 0;
  for (std::size_t i = path.size() - 1; i > 0; --i) {
    const Vec3 from = path[i], to = path[i - 1];
    const Vec3 before = i + 1 < path.size() ? path[i + 1] : from * 2 - to, after = i > 1 ? path[i - 2] : to * 2 - from;
    const Tangents tangents = GetTangents(before, from, to, after);
    const int parts = std::clamp(static_cast<int>(std::ceil((to - from).Length() / std::max(step, 0.02f))), 2, 32);
    for (int part = 1; part <= parts; ++part) {
      const Vec3 last = curve.back(),
                 next = Evaluate(from, to, tangents, static_cast<float>(part) / static_cast<float>(parts));
      const float more = (next - last).Length();
      const bool ends = greatestLength > 0 && length + more > greatestLength;
      curve.push_back(ends ? Mix(last, next, (greatestLength - length) / more) : next);
      length += more;
      if (ends) return;
    }
  }
}

}  // namespace game
