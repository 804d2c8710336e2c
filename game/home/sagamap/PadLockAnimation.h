#pragma once
#include "base/Routine.h"
#include "game/common/Game.h"

namespace engine {
class Animator;
}

namespace game {

// Opens the padlock of a newly reached level.
class PadLockAnimation : public Component {
 public:
  static constexpr const char* UNLOCK_TRIGGER = "Unlock";
  Ref<GameObject> oldObject;        // the closed padlock
  Ref<GameObject> animationObject;  // replaces `oldObject` and opens
  Ref<engine::Animator> animator;   // on `animationObject`; has the trigger above
  float delay = 0.5f;               // seconds before the padlock opens

  void Play();

 private:
  void OnEnabled() override;
  Routine Open();
};

}  // namespace game
