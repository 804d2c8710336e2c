#pragma once
#include "game/Game.h"

namespace engine {
class Animator;
}

namespace game {

// How a key looks that waits for the ball, and that is taken. Lies beside its collider; ChestRoomKey counts it.
class KeyCollectable : public Component {
 public:
  // ---- placed by the author; any may be missing ----
  Ref<Collider> keyCollider;
  Ref<Particles> particleGlow;    // while it waits
  Ref<Particles> particleGetKey;  // when it is taken
  Ref<engine::Animator> anim;     // gets the trigger "Collect"

 private:
  void OnStart() override;
  void OnTriggerEnter(Collider&) override;
  void OnDisabled() override;
  bool collected_ = false;
};

}  // namespace game
