#include "engine/scene/Component.h"

#include <stdexcept>

#include "engine/scene/Components.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Transform.h"

namespace engine {
using detail::Found;
using detail::Where;

GameObject& Component::Object() const {
  if (!object_) throw std::logic_error("a component has no object while it is being constructed");
  return *object_;
}
Transform& Component::Place() const { return Object().Place(); }

bool Component::IsEnabled() const { return enabled_; }
bool Component::IsAwake() const { return awake_; }

void Component::SetEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  Lifecycle::Switched(*this);
}

Found Component::Find(detail::Cast cast, Where where) const {
  const GameObject& object = Object();
  if (where != Where::Above) return object.Find(cast, where);
  for (const GameObject* at = &object;; at = &at->Place().Parent()->Object()) {
    const Found found = at->Find(cast, Where::Here);
    if (found.component || !at->Place().Parent()) return found;
  }
}

base::RoutineHandle Component::StartRoutine(base::Routine routine) {
  if (!object_ || !object_->IsActiveInScene()) {
    base::LogWarning("{}: the routine was not started, since the object is inactive", LogName());
    return {};
  }
  hasRoutines_ = true;
  return base::Routines::Start(std::move(routine), this);
}

void Component::StopRoutines() {
  if (!hasRoutines_) return;
  hasRoutines_ = false;
  base::Routines::StopAll(*this);
}

std::string Component::LogName() const {
  return (object_ ? object_->LogName() + " (" : "(") + Components::ClassName(*this) + ")";
}

void Component::PrepareDestroy() {
  if (!object_) return;
  if (this == &object_->Place()) return object_->Destroy();  // an object needs its Transform
  Lifecycle::Destroyed(*this);
}

// The base versions of the callbacks. They run only if a class does not override them, and stop further calls.
void Component::OnPhysicsStep() { Components::NotOverridden(Components::Callback::PhysicsStep, *this); }
void Component::OnFrame() { Components::NotOverridden(Components::Callback::Frame, *this); }
void Component::OnLateFrame() { Components::NotOverridden(Components::Callback::LateFrame, *this); }

Found detail::FirstAwake(Cast cast) { return Components::First(cast); }
std::vector<Found> detail::AllAwake(Cast cast) { return Components::All(cast); }

}  // namespace engine
