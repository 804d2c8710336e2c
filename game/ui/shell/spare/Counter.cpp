#include "game/ui/shell/spare/Counter.h"

#include <cmath>

#include "engine/platform/Clock.h"
#include "engine/ui/Label.h"
#include "game/kits/TweenAnimation.h"

namespace game {

void Counter::StartCountdown(float seconds, std::function<void()> callback) {
  callback_ = std::move(callback);
  timeRemaining_ = seconds;
  timerIsRunning_ = true;
  if (animation) animation->DORestart();
}

void Counter::StopCountdown() {
  callback_ = nullptr;
  timerIsRunning_ = false;
  timeRemaining_ = -1;
}

void Counter::OnFrame() {
  if (!timerIsRunning_) return;
  if (timeRemaining_ > 0) {
    timeRemaining_ -= Clock::FrameTime();
    const int seconds = static_cast<int>(std::fmod(timeRemaining_ + 1, 60.0f));
    Get<Label>()->SetText(prefix + std::to_string(seconds) + suffix);
    return;
  }
  timerIsRunning_ = false;
  if (const auto callback = callback_) callback();  // which may start the next countdown
}

}  // namespace game
