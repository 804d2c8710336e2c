#pragma once
#include "game/Game.h"

namespace engine {
class Animator;
}

namespace game {

// A picture that greets the player, and leaves some time after everything is loaded. On its canvas itself,
// not below it, it outlasts its scene.
class SplashScreenHandler : public Component {
 public:
  static constexpr float FadeOutSeconds = 2.33f;

  Ref<Animator> anim;  // has those seconds from its trigger "FadeOut" on

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnFinishPreloading();
  Routine Leave();
};

}  // namespace game
