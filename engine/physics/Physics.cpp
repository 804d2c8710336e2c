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
    const auto isPart = [body](const Space::Item* item) { return item->body == body; };
    const auto& parts = Space::Parts();
    if (body->DetectsCollisions() && std::any_of(parts.begin(), parts.end(), isPart)) {
      mover.Move(*body);
    } else {
      body->Fly();
    }
  }
  Space::EndStep();
  Contacts::Tell();
}

}  // namespace engine
