#pragma once
#include <functional>

#include "base/Event.h"
#include "game/Game.h"

namespace game {

// Passes the callback at the end of a level on, to allow an effect before the next screen. At least one must be active
// whenever a level can end; without it, the level cannot be left.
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
