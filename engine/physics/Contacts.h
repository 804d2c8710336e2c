#pragma once
#include "engine/physics/Collider.h"
#include "engine/physics/Shapes.h"

namespace engine {

// Who touches whom, from the begin to the end. Only this folder uses it.
class Contacts {
 public:
  // While bodies move. Whoever touches already is not told again.
  static void Touch(RoundCollider& mine, base::Vec3 center, Collider& other, const Gap& gap);
  static void Enter(RoundCollider& mine, Collider& other);  // one of them is a trigger

  // The next step reports it.
  static void End(const Collider& collider);
  enum class Kinds { All, Touches };
  static void End(const Body& body, Kinds kinds = Kinds::All);

  static void Tell();  // at the end of a step

 private:
  static bool StillTouch(const RoundCollider& mine, const Collider& other);
};

}  // namespace engine
