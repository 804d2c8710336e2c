#include "engine/render/Particles.h"

#include <limits>
#include <utility>

#include "base/Log.h"
#include "base/Random.h"
#include "engine/platform/Clock.h"
#include "engine/render/Effects.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"

namespace engine {
using base::Random;
using base::Vec3;

namespace {
template <class Call>
void EachBelow(const Transform& place, Call call) {
  for (const Transform* child : place.Children()) {
    if (const base::Ref<Particles> particles = child->Object().Get<Particles>()) {
      call(*particles);
    } else {
      EachBelow(*child, call);
    }
  }
}
}  // namespace

void Particles::SetStyle(ParticleStyle style) {
  style_ = std::move(style);
  const auto& names = Effects::SpriteNames();
  const auto found = std::find(names.begin(), names.end(), style_.picture);
  if (found == names.end()) base::LogError("{}: no sprite named '{}'", LogName(), style_.picture);
  picture_ = found == names.end() ? 0 : static_cast<float>(found - names.begin());
  all_.reserve(static_cast<std::size_t>(style_.burst) + static_cast<std::size_t>(style_.rate * style_.lifetime * 1.3f));
}

void Particles::Play() {
  emitsFor_ = style_.loops ? std::numeric_limits<float>::infinity() : style_.lifetime;
  if (IsAwake()) Emit(style_.burst);
  EachBelow(Place(), [](Particles& child) { child.Play(); });
}
void Particles::Stop() {
  emitsFor_ = 0;
  EachBelow(Place(), [](Particles& child) { child.Stop(); });
}
void Particles::Clear() {
  all_.clear();
  emitsFor_ = 0;
  EachBelow(Place(), [](Particles& child) { child.Clear(); });
}
void Particles::SetEmitting(bool emitting) {
  emitting_ = emitting;
  EachBelow(Place(), [&](Particles& child) { child.SetEmitting(emitting); });
}
bool Particles::IsAlive() const {
  bool alive = IsAwake() && (!all_.empty() || (emitting_ && emitsFor_ > 0 && style_.rate > 0));
  EachBelow(Place(), [&](const Particles& child) { alive |= child.IsAlive(); });
  return alive;
}

std::vector<Vec3> Particles::Points() const {
  std::vector<Vec3> points;
  for (const Particle& particle : all_) points.push_back(particle.position);
  return points;
}

void Particles::WokeUp() { Effects::Join(*this); }
void Particles::FellAsleep() {
  all_.clear();
  Effects::Leave(*this);
}

void Particles::Follow() {
  const Vec3 now = Place().Position(), way = now - std::exchange(place_, now);
  if (!style_.follows) return;
  for (Particle& particle : all_) particle.position += way;
}

void Particles::Emit(int count) {
  if (!emitting_) return;
  Follow();  // new particles begin at the present place
  Random& dice = Random::OfDecoration();
  for (int i = 0; i < count; ++i) {
    const float tilt = style_.spread * std::sqrt(static_cast<float>(dice.Real()));
    const base::Rotation aside =
        base::Rotation::Around(Vec3::Forward, dice.Between(0.0f, 360.0f)) * base::Rotation::Around(Vec3::Right, tilt);
    const Vec3 direction = Place().Rotation() * (aside * Vec3::Forward);
    Particle& particle = all_.emplace_back();
    particle.position = Place().Position() + (style_.radius > 0 ? dice.InUnitSphere() * style_.radius : Vec3());
    particle.velocity = direction * (style_.speed * dice.Between(0.6f, 1.0f));
    particle.color = style_.colors.empty()
                         ? style_.color
                         : style_.colors[static_cast<std::size_t>(dice.Below(static_cast<int>(style_.colors.size())))];
    particle.lifetime = style_.lifetime * dice.Between(0.7f, 1.0f);
    particle.size = dice.Between(0.6f, 1.0f);
    particle.turn = dice.Between(0.0f, 360.0f);
    particle.spin = dice.Between(-300.0f, 300.0f);
  }
}

void Particles::OnLateFrame() {
  const float seconds = style_.realTime ? Clock::RealFrameTime() : Clock::FrameTime();
  Follow();
  for (Particle& particle : all_) {
    particle.age += seconds;
    particle.velocity.y -= style_.gravity * seconds;
    particle.position += particle.velocity * seconds;
    particle.turn += particle.spin * seconds;
  }
  std::erase_if(all_, [](const Particle& particle) { return particle.age >= particle.lifetime; });
  if (emitsFor_ <= 0) return;
  due_ += style_.rate * std::min(seconds, emitsFor_);
  emitsFor_ -= seconds;
  Emit(static_cast<int>(due_));
  due_ -= std::floor(due_);
}

}  // namespace engine
