#pragma once
#include "base/Routine.h"
#include "game/Game.h"

namespace engine {
class Animator;
}

namespace game {

// The padlock of a level that has just been reached springs open.
class PadLockAnimation : public Component {
 public:
  static constexpr const char* UNLOCK_TRIGGER = "Unlock";
  Ref<GameObject> oldObject;        // the padlock as it hangs there
  Ref<GameObject> animationObject;  // takes its place and opens
  Ref<engine::Animator> animator;   // of that one; has this trigger
  float delay = 0.5f;

  void Play();

 private:
  void OnEnabled() override;
  Routine Open();
};

}  // namespace game
