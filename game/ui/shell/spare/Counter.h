#pragma once
#include <functional>
#include <optional>
#include <string>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// Counts seconds down on the label of its object: "in 5 s".
class Counter : public Component {
 public:
  std::string _prefix, _suffix;
  std::optional<Tween> _animation;  // played with each start

  void StartCountdown(float seconds, std::function<void()> callback);  // less than a minute: only seconds are shown
  void StopCountdown();                                                // without the callback

 private:
  void OnFrame() override;

  float _timeRemaining = 10;
  bool _timerIsRunning = false;
  std::function<void()> _callback;
  Playback playing;
};

}  // namespace game
