#pragma once
#include <string>

#include "game/common/Game.h"

namespace game {

// Receives messages of animations on the same object and below it.
class AnimationMessageReceiver {
 public:
  virtual ~AnimationMessageReceiver() = default;
  virtual void OnAnimationMessage(const std::string& message) = 0;
};

// Functions that animations can call on their own object.
class AnimationFunctions : public Component {
 public:
  void Deactivate();
  void SendAnimationMessageUpwards(const std::string& message);  // calls all receivers on this object and its parents
};

}  // namespace game
