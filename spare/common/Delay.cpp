/*
 * Counts down on a scene object and informs subscribers through events. Begin starts the routine
 * CountDown, which reports the remaining time at each interval and finally calls OnTimeOut, while
 * OnFrame tests the conditions for skipping and cancelling. The remaining time comes from clock
 * differences, not from adding up the waits, so late frames cause no growing error. Pause, Skip,
 * Cancel and End advance countdown_, which makes a routine that is still waiting give up when it
 * wakes.
 */
#include "spare/common/Delay.h"

#include "base/Log.h"
#include "engine/platform/Clock.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"

namespace game {

Delay& Delay::SetDelay(float seconds) {
  delay_ = seconds;
  return *this;
}
Delay& Delay::Frequency(float seconds) {
  interval_ = seconds;
  return *this;
}
Delay& Delay::Timescale(TimeScale scale) {
  // startTime_ was read from the current clock, and a difference between two clocks would be
  // meaningless.
  if (state_ == DelayState::Running) {
    LogError("Can't modify Delay's timescale while timer is running.");
  } else {
    scaleTime_ = scale;
  }
  return *this;
}
Delay& Delay::SkipIf(std::function<bool()> condition) {
  skipAction_ = std::move(condition);
  return *this;
}
Delay& Delay::CancelIf(std::function<bool()> condition) {
  cancelAction_ = std::move(condition);
  return *this;
}

double Delay::CurrentTime() const {
  return scaleTime_ == TimeScale::Scaled ? Clock::GameTime() : Clock::ForegroundTime();
}
float Delay::ElapsedTime() const { return isCounting_ ? static_cast<float>(CurrentTime() - startTime_) : ranFor_; }
float Delay::TotalElapsedTime() const { return elapsedTime_ + ElapsedTime(); }

void Delay::SetState(DelayState state) {
  state_ = state;
  switch (state) {
    case DelayState::Running:
      return Object().SetName(Format("Delayer Running : {}", RemainingTime()));
    case DelayState::Paused:
      return Object().SetName(Format("Delayer Paused At : {}", RemainingTime()));
    case DelayState::End:
      return Object().SetName("Delayer Ended");
    default:
      return Object().SetName("Delayer Pending");
  }
}

void Delay::Begin() {
  if (state_ != DelayState::WaitToStart && state_ != DelayState::Paused) {
    return LogError("Delayer can't start (it's either ended or already running)");
  }
  startTime_ = CurrentTime();
  isCounting_ = true;
  state_ = DelayState::Running;
  StartRoutine(CountDown());
}

Routine Delay::CountDown() {
  constexpr float over = 0.0005f;  // a smaller remainder is a rounding error
  countdown_.Next();
  // After a pause, Begin may start a new routine while the old one still waits. The old one then
  // finds its Moment outdated and returns.
  const Turn::Moment mine = countdown_.Now();
  for (float remaining = RemainingTime(); remaining > over; remaining = RemainingTime()) {
    SetState(DelayState::Running);
    OnDelayRunning.Raise(remaining);
    if (!mine) co_return;  // a subscriber has paused or ended the delay
    // The last wait is shortened: a delay of 2.5 with interval 1 reports at about 2.5, 1.5 and
    // 0.5, then waits the last half second.
    const float wait = std::min(interval_, remaining);
    co_await (scaleTime_ == TimeScale::Scaled ? Seconds(wait) : ForegroundSeconds(wait));
    if (!mine) co_return;
  }
  OnTimeOut();
}

bool Delay::IsOver() const { return isOver_ || !Ref<const Delay>(*this); }

void Delay::Stop() {
  ranFor_ = ElapsedTime();
  isCounting_ = false;
  countdown_.Next();
}

void Delay::Pause() {
  SetState(DelayState::Paused);
  Stop();
  // Begin restarts the count from zero, so the time that has run moves to elapsedTime_. A delay of
  // 10 paused after 4 seconds has 6 remaining, before and after this line.
  elapsedTime_ += std::exchange(ranFor_, 0.0f);
}
void Delay::Resume() {
  if (state_ != DelayState::Paused) return LogError("Delayer can't resume, it's not paused)");
  Begin();
}
void Delay::Skip() {
  if (IsOver() || isSkipping_) return;
  // Keeps a subscriber that calls Skip from raising the event again.
  isSkipping_ = true;
  Stop();
  OnDelaySkipped.Raise();
  isSkipping_ = false;
  if (!IsOver()) OnTimeOut();  // a subscriber may have cancelled the delay
}
void Delay::Cancel() {
  if (IsOver()) return;
  isOver_ = true;
  Stop();
  OnDelayCancelled.Raise();
  Object().Destroy();
}
void Delay::End() {
  SetState(DelayState::End);
  Stop();
}

// Takes a copy, since the condition may replace itself.
static bool Holds(std::function<bool()> condition) { return condition && condition(); }

void Delay::OnFrame() {
  // If both conditions hold in the same frame, skipping wins.
  if (Holds(skipAction_)) return Skip();
  if (Holds(cancelAction_)) Cancel();
}

void Delay::OnTimeOut() {
  // Set before the event is raised, so Skip or Cancel called by a subscriber does nothing.
  isOver_ = true;
  End();
  OnDelayCompleted.Raise();
  Object().Destroy();
}

DelayAction& DelayAction::SetAction(std::function<void()> action) {
  action_ = std::move(action);
  return *this;
}
// Hides the base method to keep the type DelayAction in a chain of calls.
DelayAction& DelayAction::SetDelay(float seconds) {
  Delay::SetDelay(seconds);
  return *this;
}

void DelayAction::OnTimeOut() {
  isOver_ = true;
  // Also destroys the object if the action throws; otherwise the action would run again.
  const std::shared_ptr<void> ended(nullptr, [this](void*) { Object().Destroy(); });
  OnDelayCompleted.Raise();
  OnActionStart.Raise();
  if (action_) action_();
  OnActionCompleted.Raise();
}

static GameObject& AddObject() { return Scenes::Active().AddObject("Delayer : Pending"); }

DelayAction& DelayManager::CreateDelayer(std::function<void()> action, float seconds) {
  return AddObject().Add<DelayAction>().SetAction(std::move(action)).SetDelay(seconds);
}
Delay& DelayManager::CreateDelayer(float seconds) { return AddObject().Add<Delay>().SetDelay(seconds); }

}  // namespace game
