#include "sdk/core/OstraLifecycleService.h"

#include "base/Time.h"
#include "engine/platform/AppEvents.h"
#include "sdk/core/Http.h"

namespace sdk {
using engine::AppEvents;

OstraLifecycleService::OstraLifecycleService() {
  AppEvents::Frame.Add(this, &OstraLifecycleService::Update);
  AppEvents::LateFrame.Add(this, &OstraLifecycleService::LateUpdate);
  AppEvents::Step.Add(this, &OstraLifecycleService::FixedUpdate);
  AppEvents::Focus.Add(this, &OstraLifecycleService::SetFocus);
  AppEvents::Pause.Add(this, &OstraLifecycleService::SetPause);
  AppEvents::Quit.Add(this, &OstraLifecycleService::Quit);
}

void OstraLifecycleService::Dispose() { Expire(); }  // ends the subscriptions and routines

void OstraLifecycleService::Update() {
  if (!paused_) OnUpdate.Raise();
}
void OstraLifecycleService::LateUpdate() {
  if (!paused_) OnLateUpdate.Raise();
}
void OstraLifecycleService::FixedUpdate() {
  if (!paused_) OnFixedUpdate.Raise();
}
void OstraLifecycleService::SetFocus(bool focused) {
  hasFocus_ = focused;
  OnApplicationFocusEvent.Raise(focused);
}
double OstraLifecycleService::UnpausedTime() const { return (paused_ ? pauseStart_ : base::Uptime()) - pausedSeconds_; }
void OstraLifecycleService::SetPause(bool paused) {
  if (paused && !paused_) pauseStart_ = base::Uptime();
  if (!paused && paused_) pausedSeconds_ += base::Uptime() - pauseStart_;
  paused_ = paused;
  if (!paused) Http::ForgetConnections();
  OnApplicationPauseEvent.Raise(paused);
}
void OstraLifecycleService::Quit() {
  const base::Ref<OstraLifecycleService> self = this;
  if (!paused_) SetPause(true);  // lets subscribers save now, since the packages end with the event below
  if (self) OnApplicationQuitEvent.Raise();
  if (self) Dispose();
}

}  // namespace sdk
