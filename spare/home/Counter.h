#pragma once
#include <functional>
#include <string>

#include "game/common/Game.h"

namespace game {
class TweenAnimation;

// Shows a countdown in seconds on the label of its object: "in 5 s".
class Counter : public Component {
 public:
  std::string prefix, suffix;
  Ref<TweenAnimation> animation;  // restarted with each countdown
  float timeRemaining = 10;       // in seconds
  bool timerIsRunning = false;    // set it in the scene to start at once

  // Calls `callback` at the end. Use it for less than a minute: the label does not show the minutes of a longer time.
  void StartCountdown(float seconds, std::function<void()> callback);
  void StopCountdown();  // does not call the callback

 private:
  void OnFrame() override;

  std::function<void()> callback_;
};

}  // namespace game
