#include "engine/physics/Body.h"

#include "engine/physics/Contacts.h"
#include "engine/physics/Space.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"

namespace engine {
using base::Vec3;

static Vec3 gravity = {0, -9.81f, 0};
Vec3 Body::Gravity() { return gravity; }
void Body::SetGravity(Vec3 value) { gravity = value; }

void Body::SetVelocity(Vec3 velocity) {
  if (!kinematic_) velocity_ = velocity;
}
void Body::SetSpin(Vec3 spin) {
  if (!kinematic_) spin_ = spin;
}
void Body::Accelerate(Vec3 acceleration) {
  if (!kinematic_) acceleration_ += acceleration;
}

void Body::SetKinematic(bool kinematic) {
  if (kinematic_ == kinematic) return;
  kinematic_ = kinematic;
  velocity_ = spin_ = acceleration_ = {};
  if (!kinematic) Contacts::End(*this, Contacts::Kinds::Touches);
}

void Body::SetDetectsCollisions(bool detects) {
  if (detectsCollisions_ == detects) return;
  detectsCollisions_ = detects;
  Contacts::End(*this);
}

void Body::WokeUp() {
  left_.reset();
  Space::Add(*this);
}
void Body::FellAsleep() {
  Contacts::End(*this);
  Space::Remove(*this);
}

void Body::ChangeSpeed() {
  constexpr float time = Clock::StepTime;
  const Vec3 pull = usesGravity_ ? gravity + acceleration_ : acceleration_;
  velocity_ = (velocity_ + pull * time) * (1 / (1 + damping_ * time));
  if (!movesSideways_) velocity_ = {0, velocity_.y, 0};
  spin_ = spin_ * (1 / (1 + angularDamping_ * time));
  acceleration_ = {};
}

void Body::TurnBySpin() {
  if (spin_ != Vec3()) Place().Turn(spin_, spin_.Length() * Clock::StepTime);
}

void Body::Fly() {
  if (!kinematic_) {
    ChangeSpeed();
    if (velocity_ != Vec3()) Place().SetPosition(Place().Position() + velocity_ * Clock::StepTime);
    TurnBySpin();
  }
  left_.reset();
}

}  // namespace engine
