#pragma once
#include <functional>

#include "base/Event.h"
#include "base/Routine.h"
#include "base/Turn.h"
#include "game/common/Game.h"

namespace game {

enum class DelayState { Undefined, WaitToStart, Running, Paused, End };
enum class TimeScale { Scaled, Unscaled };

// Waits some seconds, reports how many remain, and then destroys its object. It can be paused, and it can end early by
// a condition. To call a function later, CallAfter is enough (engine/tween/Tween.h).
class Delay : public Component {
 public:
  Event<float> OnDelayRunning;  // raised at the start and after each interval but the last, with the remaining seconds
  Event<> OnDelayCompleted, OnDelaySkipped, OnDelayCancelled;

  Delay& SetDelay(float seconds);
  Delay& Frequency(float seconds);                 // sets the interval; 1 by default
  Delay& Timescale(TimeScale scale);               // unscaled by default; cannot be changed while the delay runs
  Delay& SkipIf(std::function<bool()> condition);  // checked in each frame, even before the start
  Delay& CancelIf(std::function<bool()> condition);

  void Begin();
  void Pause();
  void Resume();
  void Skip();    // raises OnDelaySkipped, then completes the delay at once
  void Cancel();  // destroys the delay without completing it
  void End();     // stops the delay without destroying it; after SetState(WaitToStart), it can begin again

  DelayState State() const { return state_; }
  void SetState(DelayState state);  // also renames the object; does not stop a running countdown
  float Interval() const { return interval_; }
  void SetInterval(float seconds) { interval_ = seconds; }
  double CurrentTime() const;      // time of the clock that the delay uses
  float ElapsedTime() const;       // time since the delay was last started or resumed
  float TotalElapsedTime() const;  // time since the start, without pauses
  float RemainingTime() const { return delay_ - TotalElapsedTime(); }

 protected:
  void OnFrame() override;
  virtual void OnTimeOut();
  bool isOver_ = false;  // the delay has completed or was cancelled, and cannot do either again

 private:
  Routine CountDown();
  void Stop();          // stops the countdown
  bool IsOver() const;  // also true if the object was destroyed

  std::function<bool()> skipAction_, cancelAction_;
  float delay_ = 0;
  float interval_ = 1;
  double startTime_ = 0;
  float elapsedTime_ = 0;  // time before the last pause
  float ranFor_ = 0;       // time since the last pause; set when the countdown stops
  Turn countdown_;         // changes with each countdown; cancels earlier ones
  bool isCounting_ = false;
  bool isSkipping_ = false;
  TimeScale scaleTime_ = TimeScale::Unscaled;
  DelayState state_ = DelayState::WaitToStart;
};

// A delay that calls a function at its end.
class DelayAction : public Delay {
 public:
  Event<> OnActionStart, OnActionCompleted;

  DelayAction& SetAction(std::function<void()> action);
  DelayAction& SetDelay(float seconds);

 protected:
  void OnTimeOut() override;

 private:
  std::function<void()> action_;
};

// Creates delays, each on a new object. Call Begin on them.
class DelayManager {
 public:
  static DelayAction& CreateDelayer(std::function<void()> action, float seconds);
  static Delay& CreateDelayer(float seconds);
};

// Another name for the same function: ExtendedAction::Delay([] { ... }, 2).Begin()
class ExtendedAction {
 public:
  static DelayAction& Delay(std::function<void()> action, float seconds) {
    return DelayManager::CreateDelayer(std::move(action), seconds);
  }
};

}  // namespace game
