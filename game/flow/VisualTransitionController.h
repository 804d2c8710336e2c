#pragma once
#include <functional>

#include "base/Event.h"
#include "game/Game.h"

namespace game {

// Stands between the end of a level and what follows. One has to be awake whenever a level can end: it passes the
// level's last call on.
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
