#pragma once
#include <functional>

#include "base/Event.h"
#include "game/Game.h"

namespace game {

// Runs the callback that leads from a level to the next screen; a scene can show an effect before it. At least one
// controller must be active whenever a level can end. Without it, the player could not leave the level.
class VisualTransitionController : public Component {
 public:
  inline static Event<std::function<void()>> FadeOut;
  inline static Event<> FadeIn;

  void FadeOutFunc(std::function<void()> call) { call(); }
  void FadeInFunc() {}

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace game
