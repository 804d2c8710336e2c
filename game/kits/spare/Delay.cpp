#include "game/kits/spare/Delay.h"

#include "base/Log.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"

namespace game {

Delay& Delay::SetDelay(float seconds) {
  m_Delay = seconds;
  return *this;
}
Delay& Delay::Frequency(float seconds) {
  m_Interval = seconds;
  return *this;
}
Delay& Delay::Timescale(TimeScale scale) {
  if (m_State == DelayState::Running) {
    LogError("Can't modify Delay's timescale while timer is running.");
  } else {
    m_ScaleTime = scale;
  }
  return *this;
}
Delay& Delay::SkipIf(std::function<bool()> condition) {
  m_SkipAction = std::move(condition);
  return *this;
}
Delay& Delay::CancelIf(std::function<bool()> condition) {
  m_CancelAction = std::move(condition);
  return *this;
}

double Delay::CurrentTime() const { return m_ScaleTime == TimeScale::Scaled ? Clock::GameTime() : Clock::RealTime(); }
float Delay::TotalElapsedTime() const {
  return m_ElapsedTime + (m_State == DelayState::Running ? static_cast<float>(CurrentTime() - m_StartTime) : 0);
}

void Delay::SetState(DelayState state) {
  m_State = state;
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
  if (m_State != DelayState::WaitToStart && m_State != DelayState::Paused) {
    return LogError("Delayer can't start (it's either ended or already running)");
  }
  m_StartTime = CurrentTime();
  m_State = DelayState::Running;
  m_Timer = StartRoutine(CountDown());
}

Routine Delay::CountDown() {
  constexpr float over = 0.0005f;  // less is left only by rounding
  for (float remaining = RemainingTime(); remaining > over; remaining = RemainingTime()) {
    SetState(DelayState::Running);
    OnDelayRunning.Raise(remaining);
    const float wait = std::min(m_Interval, remaining);
    co_await (m_ScaleTime == TimeScale::Scaled ? Seconds(wait) : RealSeconds(wait));
  }
  OnTimeOut();
}

void Delay::Pause() {
  m_ElapsedTime = TotalElapsedTime();
  SetState(DelayState::Paused);
  m_Timer.Stop();
}
void Delay::Resume() {
  if (m_State != DelayState::Paused) return LogError("Delayer can't resume, it's not paused)");
  Begin();
}
void Delay::Skip() {
  m_Timer.Stop();
  OnDelaySkipped.Raise();
  OnTimeOut();
}
void Delay::Cancel() {
  m_Timer.Stop();
  OnDelayCancelled.Raise();
  Object().Destroy();
}
void Delay::End() {
  m_ElapsedTime = TotalElapsedTime();
  SetState(DelayState::End);
  m_Timer.Stop();
}

void Delay::OnFrame() {
  if (m_SkipAction && m_SkipAction()) return Skip();
  if (m_CancelAction && m_CancelAction()) Cancel();
}

void Delay::OnTimeOut() {
  End();
  OnDelayCompleted.Raise();
  Object().Destroy();
}

DelayAction& DelayAction::SetAction(std::function<void()> action) {
  m_Action = std::move(action);
  return *this;
}
DelayAction& DelayAction::SetDelay(float seconds) {
  Delay::SetDelay(seconds);
  return *this;
}

void DelayAction::OnTimeOut() {
  OnDelayCompleted.Raise();
  OnActionStart.Raise();
  Object().Destroy();  // now, or an action that throws would be tried again
  if (m_Action) m_Action();
  OnActionCompleted.Raise();
}

static GameObject& AddObject() { return Scenes::Active().AddObject("Delayer : Pending"); }

DelayAction& DelayManager::CreateDelayer(std::function<void()> action, float seconds) {
  return AddObject().Add<DelayAction>().SetAction(std::move(action)).SetDelay(seconds);
}
Delay& DelayManager::CreateDelayer(float seconds) { return AddObject().Add<Delay>().SetDelay(seconds); }

}  // namespace game
