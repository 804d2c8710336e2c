#pragma once
#include "game/common/Game.h"

namespace engine {
class Animator;
}

namespace game {

// A picture that greets the player and fades out when loading has finished. Place it on an object without a parent:
// only then does it survive the change of scene.
class SplashScreenHandler : public Component {
 public:
  static constexpr float FadeOutSeconds = 2.33f;

  Ref<Animator> anim;  // its trigger "FadeOut" must start an animation of FadeOutSeconds

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnFinishPreloading();
  Routine Leave();
};

}  // namespace game
