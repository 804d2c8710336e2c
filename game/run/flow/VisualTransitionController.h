#pragma once
#include <functional>

#include "base/Event.h"
#include "game/common/Game.h"

namespace game {

// Leads from a level to the next screen: subscribes to FadeOut, and calls the function that the event passes. To show
// an effect first, write a component that calls this function after the effect, and place it instead. Without either,
// the player could not leave the level.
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
