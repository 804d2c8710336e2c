#include "engine/render/Effects.h"

#include <numbers>

#include "engine/render/Particles.h"
#include "engine/render/Trail.h"
#include "engine/scene/Transform.h"

namespace engine {
using base::Color;
using base::Vec2;
using base::Vec3;

namespace {
template <class T>
std::vector<T*>& Awake() {
  static std::vector<T*>& all = *new std::vector<T*>;  // outlives static objects
  return all;
}

Vec2 OnScreen(const CameraView& view, Vec3 direction) { return {Dot(direction, view.right), Dot(direction, view.up)}; }
}  // namespace

void Effects::Join(Trail& trail) { Awake<Trail>().push_back(&trail); }
void Effects::Leave(Trail& trail) { std::erase(Awake<Trail>(), &trail); }
void Effects::Join(Particles& particles) { Awake<Particles>().push_back(&particles); }
void Effects::Leave(Particles& particles) { std::erase(Awake<Particles>(), &particles); }

const std::vector<const char*>& Effects::SpriteNames() {
  static const std::vector<const char*> names = {"dot",    "disc",   "glow",   "ring",   "spark", "star",
                                                 "smoke0", "smoke1", "smoke2", "smoke3", "rays",  "confetti",
                                                 "bat",    "bubble", "coin",   "leaf",   "drop"};
  return names;
}

void Effects::Gather(const CameraView& view) {
  sprites.clear();
  ribbons.clear();
  for (const Trail* trail : Awake<Trail>()) Add(*trail, view);
  for (const Particles* particles : Awake<Particles>()) Add(*particles, view);
}

// Narrows the ribbon toward sharp turns, where it would otherwise fold over its inner edge.
void Effects::MeasureWidths(const Trail& trail) {
  const std::vector<Vec3>& points = trail.points_;
  constexpr float taper = 0.7f;
  halfWidths_.assign(points.size(), trail.width_ / 2);
  for (std::size_t i = 1; i + 1 < points.size(); ++i) {
    const Vec3 before = points[i] - points[i - 1], after = points[i + 1] - points[i];
    const float length = (before.Length() + after.Length()) / 2;
    const float turn = (after.Normalized() - before.Normalized()).Length();
    if (turn * halfWidths_[i] > length) halfWidths_[i] = length / turn;
  }
  const auto follow = [&](std::size_t i, std::size_t neighbour) {
    const float allowed = halfWidths_[neighbour] + taper * (points[i] - points[neighbour]).Length();
    halfWidths_[i] = std::min(halfWidths_[i], allowed);
  };
  for (std::size_t i = 1; i < points.size(); ++i) follow(i, i - 1);
  for (std::size_t i = points.size() - 1; i-- > 0;) follow(i, i + 1);
}

void Effects::Add(const Trail& trail, const CameraView& view) {
  const std::vector<Vec3>& points = trail.points_;
  if (points.size() < 2) return;
  float whole = 0;
  for (std::size_t i = 1; i < points.size(); ++i) whole += (points[i] - points[i - 1]).Length();
  if (whole <= 0) return;
  MeasureWidths(trail);
  Corner left, right;  // the end of the ribbon so far, starting at the head
  float length = 0;
  for (std::size_t i = points.size(); i-- > 0;) {
    const Vec3 newer = points[std::min(i + 1, points.size() - 1)], older = points[i > 0 ? i - 1 : 0];
    const Vec3 side = Cross(newer - older, view.eye - points[i]).Normalized() * halfWidths_[i];
    if (i + 1 < points.size()) length += (points[i + 1] - points[i]).Length();
    const Vec3 place = points[i] + (points[i] - view.eye).Normalized() * trail.depthOffset_;
    const Corner nextLeft{place - side, {-1, length / whole}, trail.color_};
    const Corner nextRight{place + side, {1, length / whole}, trail.color_};
    if (i + 1 < points.size()) {
      ribbons.insert(ribbons.end(), {left, right, nextLeft, nextLeft, right, nextRight});
    }
    left = nextLeft;
    right = nextRight;
  }
}

void Effects::Add(const Particles& particles, const CameraView& view) {
  const ParticleStyle& style = particles.style_;
  for (const Particles::Particle& particle : particles.all_) {
    const float age = particle.age / particle.lifetime,
                size = base::Mix(style.size, style.endSize, age) * particle.size;
    const float turn = style.turns ? particle.turn * std::numbers::pi_v<float> / 180 : 0;
    Sprite sprite{particle.position, particles.picture_, Mix(particle.color, style.endColor, age), {}, size / 2, 0};
    if (style.opaque > 0) {
      sprite.color.a = base::Mix(particle.color.a, style.endColor.a, (age - style.opaque) / (1 - style.opaque));
    }
    sprite.across = Vec2{std::cos(turn), std::sin(turn)} * (size / 2);
    if (style.flips) {
      const float over = std::cos(turn * 2);
      sprite.height *= std::max(std::abs(over), 0.08f);
      if (over < 0) sprite.color = Mix(sprite.color, Color::Black.WithAlpha(sprite.color.a), 0.4f);
    }
    if (style.streak > 0) {
      const Vec2 way = OnScreen(view, particle.velocity) * style.streak;
      if (way.Length() > size) sprite.across = way * 0.5f;
      sprite.streak = 1;
    }
    if (style.shines) sprite.adds = 1;
    sprites.push_back(sprite);
  }
}

}  // namespace engine
