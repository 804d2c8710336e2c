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
  float timeRemaining = 10;       // in seconds
  bool timerIsRunning = false;    // a scene may let it run from the beginning

  void StartCountdown(float seconds, std::function<void()> callback);  // less than a minute: only seconds are shown
  void StopCountdown();                                                // without the callback

 private:
  void OnFrame() override;

  std::function<void()> callback_;
};

}  // namespace game
