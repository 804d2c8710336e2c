#include "game/run/tower/RingDebris.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/platform/Clock.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"

namespace game {
namespace {
constexpr int wedgeCount = 40, cubeCount = 96;
constexpr float lifetime = 0.7f, shrinkSeconds = 0.2f, gravity = 60;
}  // namespace

RingDebris::Style RingDebris::CurrentStyle() { return instance_ ? instance_->style : Style(); }

void RingDebris::OnCreated() {
  instance_ = *this;
  wedges_.reserve(wedgeCount);
  for (int i = 0; i < wedgeCount; ++i) wedges_.push_back(AddHidden("Wedge"));
  cubes_.resize(cubeCount);
  for (Cube& cube : cubes_) {
    cube.look = AddHidden("Cube");
    cube.look->SetMesh(Mesh::Named("small cube"));
  }
}

Renderer& RingDebris::AddHidden(const char* name) {
  GameObject& object = Object().AddChild(name);
  object.SetActive(false);
  Renderer& look = object.Add<Renderer>();
  // A placeholder: a renderer needs a material before another one can replace it.
  look.SetMaterial(Material::Named("ring"));
  return look;
}

Renderer& RingDebris::TakeWedge() {
  const Ref<Renderer> wedge = wedges_.back();
  wedges_.pop_back();
  wedge->Object().SetActive(true);
  return *wedge;
}

void RingDebris::Return(Renderer& wedge) {
  wedge.Object().SetActive(false);
  wedges_.push_back(wedge);
}

void RingDebris::Sparkle(Vec3 ring) {
  if (!sparks) return;
  sparks->Place().SetPosition(ring);
  sparks->Play();
  sparks->Place().SetLocalPosition({});
}

void RingDebris::ThrowCubes(const Renderer& piece, Vec3 from, Vec3 outward, int count) {
  Random& random = Random::OfDecoration();
  for (int i = 0; i < count; ++i) {
    Cube& cube = cubes_[next_];
    next_ = (next_ + 1) % cubes_.size();
    // Some cubes are as fast as the ball, so that they stay visible.
    cube.velocity =
        outward * random.Between(12.0f, 30.0f) + random.InUnitSphere() * 9 + Vec3::Up * random.Between(-32.0f, 12.0f);
    cube.axis = (random.InUnitSphere() + Vec3{0, 0.01f, 0}).Normalized();
    cube.spin = random.Between(180.0f, 420.0f);
    const float part = random.Between(0.0f, 1.0f);
    cube.size = 0.55f + 0.95f * part * part;  // most cubes are small
    cube.seconds = lifetime * random.Between(0.75f, 1.0f);
    cube.look->SetMaterial(piece.SharedMaterial());
    cube.look->overrides = piece.overrides;
    cube.look->Place().SetPosition(from + random.InUnitSphere() * 2.5f);
    cube.look->Place().SetScale(cube.size);
    cube.look->Object().SetActive(true);
  }
  secondsLeft_ = lifetime;
}

void RingDebris::OnFrame() {
  if (secondsLeft_ <= 0) return;
  const float seconds = Clock::FrameTime();
  secondsLeft_ -= seconds;
  for (Cube& cube : cubes_) {
    if (cube.seconds <= 0) continue;
    cube.seconds -= seconds;
    Transform& place = cube.look->Place();
    if (cube.seconds <= 0 || secondsLeft_ <= 0) {
      cube.seconds = 0;
      place.Object().SetActive(false);
      continue;
    }
    cube.velocity.y -= gravity * seconds;
    place.SetPosition(place.Position() + cube.velocity * seconds);
    place.Turn(cube.axis, cube.spin * seconds);
    place.SetScale(cube.size * std::min(cube.seconds / shrinkSeconds, 1.0f));
  }
}

}  // namespace game
