#include "engine/physics/Physics.h"

#include "engine/physics/Body.h"
#include "engine/physics/Contacts.h"
#include "engine/physics/Mover.h"
#include "engine/physics/Space.h"

namespace engine {

void Physics::Step() {
  static Mover& mover = *new Mover;  // outlives static objects
  Space::Refresh();
  for (Body* body : Space::Bodies()) {
    body->DetectsCollisions() ? mover.Move(*body) : body->Fly();
  }
  Space::EndStep();
  Contacts::Tell();
}

}  // namespace engine
