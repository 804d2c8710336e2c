#pragma once
#include "game/common/Game.h"

namespace engine {
class Animator;
}

namespace game {

// Shows the effects of a key: while it waits, and when it is taken. Add this component to the object of its collider.
// ChestRoomKey counts the key.
class KeyCollectable : public Component {
 public:
  // ---- set in the scene; each may be null ----
  Ref<Collider> keyCollider;
  Ref<Particles> particleGlow;    // while the key waits
  Ref<Particles> particleGetKey;  // when the key is taken
  Ref<engine::Animator> anim;     // has the trigger "Collect"

 private:
  void OnStart() override;
  void OnTriggerEnter(Collider&) override;
  void OnDisabled() override;
  bool collected_ = false;
};

}  // namespace game
