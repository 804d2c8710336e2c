#pragma once
#include <functional>

#include "base/Event.h"
#include "base/Routine.h"
#include "base/Turn.h"
#include "game/Game.h"

namespace game {

enum class DelayState { Undefined, WaitToStart, Running, Paused, End };
enum class TimeScale { Scaled, Unscaled };

// Counts some seconds down, tells how many remain, and goes away with its object. It can be paused, and it can end
// early by itself. For a plain call later, CallAfter is enough (engine/tween/Tween.h).
class Delay : public Component {
 public:
  Event<float> OnDelayRunning;  // at the start and at each interval, with the seconds that remain
  Event<> OnDelayCompleted, OnDelaySkipped, OnDelayCancelled;

  Delay& SetDelay(float seconds);
  Delay& Frequency(float seconds);                 // the interval; 1 at first
  Delay& Timescale(TimeScale scale);               // unscaled at first; not while it runs
  Delay& SkipIf(std::function<bool()> condition);  // asked in each frame, also before the start
  Delay& CancelIf(std::function<bool()> condition);

  void Begin();
  void Pause();
  void Resume();
  void Skip();    // completes at once
  void Cancel();  // goes away without completing
  void End();     // stops where it is, and stays; when its state is set to WaitToStart, it can begin anew

  DelayState State() const { return state_; }
  void SetState(DelayState state);  // also names the object; a countdown that runs goes on
  float Interval() const { return interval_; }
  void SetInterval(float seconds) { interval_ = seconds; }
  double CurrentTime() const;      // of its clock
  float ElapsedTime() const;       // since it was begun or resumed
  float TotalElapsedTime() const;  // without pauses
  float RemainingTime() const { return delay_ - TotalElapsedTime(); }

 protected:
  void OnFrame() override;
  virtual void OnTimeOut();
  bool isOver_ = false;  // it completes or was cancelled, and does neither once more

 private:
  Routine CountDown();
  void Stop();          // that countdown
  bool IsOver() const;  // also when its object has gone away

  std::function<bool()> skipAction_, cancelAction_;
  float delay_ = 0;
  float interval_ = 1;
  double startTime_ = 0;
  float elapsedTime_ = 0;  // before the last pause
  float ranFor_ = 0;       // since then, once it has stopped
  Turn countdown_;         // an earlier one does nothing more
  bool isCounting_ = false;
  bool isSkipping_ = false;
  TimeScale scaleTime_ = TimeScale::Unscaled;
  DelayState state_ = DelayState::WaitToStart;
};

// A delay with something to do at its end.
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

// Makes delays, each on a new object. Call Begin on them.
class DelayManager {
 public:
  static DelayAction& CreateDelayer(std::function<void()> action, float seconds);
  static Delay& CreateDelayer(float seconds);
};

// The same under another name: ExtendedAction::Delay([] { ... }, 2).Begin()
class ExtendedAction {
 public:
  static DelayAction& Delay(std::function<void()> action, float seconds) {
    return DelayManager::CreateDelayer(std::move(action), seconds);
  }
};

}  // namespace game
