#include "game/ui/shell/spare/Counter.h"

#include <cmath>

#include "engine/platform/Clock.h"
#include "engine/ui/Label.h"

namespace game {

void Counter::StartCountdown(float seconds, std::function<void()> callback) {
  _callback = std::move(callback);
  _timeRemaining = seconds;
  _timerIsRunning = true;
  if (!_animation) return;
  playing.Stop();
  playing = _animation->Play(this);
}

void Counter::StopCountdown() {
  _callback = nullptr;
  _timerIsRunning = false;
  _timeRemaining = -1;
}

void Counter::OnFrame() {
  if (!_timerIsRunning) return;
  if (_timeRemaining > 0) {
    _timeRemaining -= Clock::FrameTime();
    const int seconds = static_cast<int>(std::fmod(_timeRemaining + 1, 60.0f));
    Get<Label>()->SetText(_prefix + std::to_string(seconds) + _suffix);
    return;
  }
  _timerIsRunning = false;
  if (const auto callback = _callback) callback();  // which may start the next countdown
}

}  // namespace game
