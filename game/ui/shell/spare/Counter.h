#pragma once
#include <functional>
#include <string>

#include "game/Game.h"

namespace game {
class TweenAnimation;

// Counts seconds down on the label of its object: "in 5 s".
class Counter : public Component {
 public:
  std::string prefix, suffix;
  Ref<TweenAnimation> animation;  // played from its beginning with each start

  void StartCountdown(float seconds, std::function<void()> callback);  // less than a minute: only seconds are shown
  void StopCountdown();                                                // without the callback

 private:
  void OnFrame() override;

  float timeRemaining_ = 10;
  bool timerIsRunning_ = false;
  std::function<void()> callback_;
};

}  // namespace game
