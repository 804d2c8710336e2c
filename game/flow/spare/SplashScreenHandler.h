#pragma once
#include "base/Event.h"
#include "game/Game.h"

namespace game {

// A picture that greets the player, and leaves some time after everything is loaded.
class SplashScreenHandler : public Component {
 public:
  static constexpr float FadeOutSeconds = 2.33f;

  Event<> FadeOut;  // starts its animation, which has those seconds

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnFinishPreloading();
  Routine Leave();
};

}  // namespace game
