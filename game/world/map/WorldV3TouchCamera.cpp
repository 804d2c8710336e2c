#include "game/world/map/WorldV3TouchCamera.h"

#include "engine/input/Pointer.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"

namespace game {

namespace {
constexpr float friction = 4.2f;   // slows the gliding map, per second
constexpr float spring = 11;       // back to the limits, per second
constexpr float give = 0.12f;      // elastic range beyond the limits, as a fraction of the distance
constexpr float giveZoom = 0.25f;  // the same range for zooming
constexpr float slowest = 1;       // units per second and per 100 of distance; slower maps stop
constexpr float allButStill = 6;   // in the same unit as `slowest`; a touch on a slower map is a tap
constexpr float quickest = 0.07f;  // greatest zoom in 1/60 s

float Outside(float value, float from, float to) {
  if (from > to) return value - (from + to) / 2;
  return value - std::clamp(value, from, to);
}
// Weakens a pull beyond the limits.
float Eased(float way, float beyond, float most) {
  if (way * beyond <= 0 || most <= 0) return way;
  const float left = std::max(1 - std::abs(beyond) / most, 0.0f);
  return way * left * left;
}
}  // namespace

std::optional<Vec2> WorldV3TouchCamera::PointUnder(Vec2 pixel) const {
  const Vec3 eye = Place().Position(), way = Get<Camera>()->Toward(pixel);
  if (way.z <= 0.01f) return std::nullopt;
  const Vec3 point = eye - way * (eye.z / way.z);
  return Vec2{point.x, point.y};
}

Vec2 WorldV3TouchCamera::Middle() const {
  return PointUnder(Window::Size() * 0.5f).value_or(Vec2{Place().Position().x, Place().Position().y});
}

// ---- touches ----

void WorldV3TouchCamera::Press(Vec2 pixel) {
  Halt();
  waiting_ = 0;
  held_ = PointUnder(pixel);
  pixel_ = pixel;
}
void WorldV3TouchCamera::Drag(Vec2 pixel) { pixel_ = pixel; }
void WorldV3TouchCamera::Release() { held_.reset(); }
void WorldV3TouchCamera::Halt() {
  wasHalted_ = speed_.Length() >= -Place().Position().z / 100 * allButStill;
  speed_ = {};
}

void WorldV3TouchCamera::OnDisabled() {
  held_.reset();
  speed_ = {};
  wasHalted_ = false;
  waiting_ = 0;
}

void WorldV3TouchCamera::OnFrame() {
  if (Pointer::WasPressed() && !held_) Halt();  // a touch on a mark stops the map, too
  const float seconds = static_cast<float>(Clock::FrameTime());
  if (seconds <= 0) return;
  moved_ = {};
  const Pointer::Pinch pinch = Pointer::Pinched();
  if (pinch.moved != Vec2()) {
    const auto from = PointUnder(pinch.center - pinch.moved), to = PointUnder(pinch.center);
    if (from && to) Move(*from - *to);
  }
  if (pinch.spread != 1) {
    waiting_ += std::log(pinch.spread);
    waitingAt_ = pinch.center;
  }
  if (waiting_ != 0) {  // spreads each step of a mouse wheel over several frames
    const float most = quickest * std::max(seconds * 60, 1.0f), part = std::clamp(waiting_, -most, most);
    waiting_ -= part;
    Zoom(waitingAt_, std::exp(part));
  }
  if (held_) {
    if (const auto under = PointUnder(pixel_)) {
      Move(*held_ - *under);
      held_ = PointUnder(pixel_);  // beyond a limit, the map lags behind the finger
    }
    speed_ = speed_ + (moved_ * (1 / seconds) - speed_) * std::min(seconds * 20, 1.0f);
    return;
  }
  const bool isPinching = pinch.moved != Vec2() || pinch.spread != 1;
  if (isPinching) return;
  Glide(seconds);
  ComeBack(seconds);
}

// ---- camera ----

Vec2 WorldV3TouchCamera::Beyond() const {
  const Vec2 middle = Middle();
  return {Outside(middle.x, boundaryMin.x, boundaryMax.x), Outside(middle.y, boundaryMin.y, boundaryMax.y)};
}
float WorldV3TouchCamera::BeyondZoom() const {
  const float distance = -Place().Position().z;
  return distance / std::clamp(distance, zoomMinMax.x, zoomMinMax.y);
}

void WorldV3TouchCamera::Move(Vec2 way) {
  const Vec2 beyond = Beyond();
  const float most = -Place().Position().z * give;
  way = {Eased(way.x, beyond.x, most), Eased(way.y, beyond.y, most)};
  moved_ = moved_ + way;
  Place().SetPosition(Place().Position() + Vec3{way.x, way.y, 0});
}

void WorldV3TouchCamera::Zoom(Vec2 pixel, float spread) {
  const auto before = PointUnder(pixel);
  const float way = Eased(-std::log(spread), std::log(BeyondZoom()), giveZoom);
  Vec3 eye = Place().Position();
  eye.z *= std::exp(way);
  // Keeps looking at the same point.
  const Vec2 middle = Middle();
  const float part = eye.z / Place().Position().z;
  eye.x = middle.x + (eye.x - middle.x) * part;
  eye.y = middle.y + (eye.y - middle.y) * part;
  Place().SetPosition(eye);
  const auto after = PointUnder(pixel);
  if (before && after) Place().SetPosition(eye + Vec3{before->x - after->x, before->y - after->y, 0});
}

void WorldV3TouchCamera::Glide(float seconds) {
  if (speed_ == Vec2()) return;
  const Vec2 beyond = Beyond();
  if (beyond.x * speed_.x > 0) speed_.x = 0;
  if (beyond.y * speed_.y > 0) speed_.y = 0;
  const float left = std::exp(-friction * seconds);
  Place().SetPosition(Place().Position() + Vec3{speed_.x, speed_.y, 0} * ((1 - left) / friction));
  speed_ = speed_ * left;
  if (speed_.Length() < -Place().Position().z / 100 * slowest) speed_ = {};
}

void WorldV3TouchCamera::ComeBack(float seconds) {
  const float part = 1 - std::exp(-spring * seconds);
  if (const float beyond = std::log(BeyondZoom()); std::abs(beyond) > 1e-4f) {
    const Vec2 middle = Middle();
    const float factor = std::exp(-beyond * part);
    const Vec3 eye = Place().Position(), point{middle.x, middle.y, 0};
    Place().SetPosition(point + (eye - point) * factor);
  }
  const Vec2 beyond = Beyond();
  if (beyond.Length() > -Place().Position().z * 1e-4f) {
    Place().SetPosition(Place().Position() - Vec3{beyond.x, beyond.y, 0} * part);
  }
}

}  // namespace game
