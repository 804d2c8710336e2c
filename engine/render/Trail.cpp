#include "engine/render/Trail.h"

#include "engine/platform/Clock.h"
#include "engine/render/Effects.h"
#include "engine/scene/Transform.h"

namespace engine {
using base::Vec3;

void Trail::SetWidth(float width) { width_ = width; }
void Trail::SetColor(base::Color color) { color_ = color; }
void Trail::SetSeconds(float seconds) { seconds_ = seconds; }
void Trail::SetEmitting(bool emitting) { emitting_ = emitting; }
void Trail::SetShaped(bool shaped) { shaped_ = shaped; }
void Trail::SetDepthOffset(float offset) { depthOffset_ = std::max(offset, 0.0f); }

void Trail::Clear() {
  points_.clear();
  ages_.clear();
}

void Trail::SetPoints(std::span<const Vec3> points) {
  points_.assign(points.begin(), points.end());
  ages_.resize(points_.size(), 0);
}

void Trail::WokeUp() {
  points_.reserve(maxPoints);
  ages_.reserve(maxPoints);
  Effects::Join(*this);
}
void Trail::FellAsleep() {
  Clear();
  Effects::Leave(*this);
}

void Trail::OnLateFrame() {
  std::size_t old = 0;
  for (float& age : ages_) {
    age += Clock::FrameTime();
    if (age > seconds_) ++old;
  }
  constexpr float spacing = 0.05f;
  const Vec3 now = Place().Position();
  const bool adds = emitting_ && !shaped_ && (points_.empty() || (points_.back() - now).Length() > spacing);
  if (adds && points_.size() - old == maxPoints) ++old;
  points_.erase(points_.begin(), points_.begin() + static_cast<std::ptrdiff_t>(old));
  ages_.erase(ages_.begin(), ages_.begin() + static_cast<std::ptrdiff_t>(old));
  if (!adds) return;
  points_.push_back(now);
  ages_.push_back(0);
}

}  // namespace engine
