#pragma once
#include "engine/physics/Collider.h"
#include "engine/physics/Shapes.h"

namespace engine {

// Tracks which colliders touch, from begin to end. Only this folder uses it.
class Contacts {
 public:
  // Call while bodies move. Contacts that already exist are not reported again.
  static void Touch(RoundCollider& mine, base::Vec3 center, Collider& other, const Gap& gap);
  static void Enter(RoundCollider& mine, Collider& other);  // in place of Touch if one of them is a trigger

  // End the contacts of a collider or body. The next Tell reports this to the objects, except for triggers.
  static void End(const Collider& collider);
  enum class Kinds { All, Touches };  // Touches: all except triggers
  static void End(const Body& body, Kinds kinds = Kinds::All);

  // Reports begun and ended contacts to their objects; of triggers, only the begin. Call it at the end of a step.
  static void Tell();

 private:
  static bool StillTouch(const RoundCollider& mine, const Collider& other);
};

}  // namespace engine
