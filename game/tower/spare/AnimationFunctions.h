#pragma once
#include <string>

#include "game/Game.h"

namespace game {

// Hears what an animation further down calls out.
class AnimationMessageReceiver {
 public:
  virtual ~AnimationMessageReceiver() = default;
  virtual void OnAnimationMessage(const std::string& message) = 0;
};

// What animations can do to the object that they play on.
class AnimationFunctions : public Component {
 public:
  void Deactivate();
  void SendAnimationMessageUpwards(const std::string& message);  // to everybody on it and on its parents
};

}  // namespace game
