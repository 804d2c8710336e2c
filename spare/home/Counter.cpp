/*
 * Counts down frame by frame, writes the label and calls the callback one frame after time runs
 * out.
 */
#include "spare/home/Counter.h"

#include <cmath>

#include "engine/platform/Clock.h"
#include "engine/ui/Label.h"
#include "game/common/helpers/TweenAnimation.h"

namespace game {

void Counter::StartCountdown(float seconds, std::function<void()> callback) {
  callback_ = std::move(callback);
  timeRemaining = seconds;
  timerIsRunning = true;
  if (animation) animation->DORestart();
}

void Counter::StopCountdown() {
  callback_ = nullptr;
  timerIsRunning = false;
  timeRemaining = -1;
}

void Counter::OnFrame() {
  if (!timerIsRunning) return;
  if (timeRemaining > 0) {
    timeRemaining -= Clock::FrameTime();
    // Adding 1 before cutting off the fraction rounds up: 4.2 seconds left shows 5.
    const int seconds = static_cast<int>(std::fmod(timeRemaining + 1, 60.0f));
    Get<Label>()->SetText(prefix + std::to_string(seconds) + suffix);
    return;
  }
  timerIsRunning = false;
  // Works on a copy, because StartCountdown inside the callback replaces callback_ while it runs.
  if (const auto callback = callback_) callback();  // may start the next countdown
}

}  // namespace game
