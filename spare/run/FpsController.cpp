/*
 * Counts frames and real seconds during a session and turns them into a frame rate at its end. The
 * verdict only waits in pendingQualityChange_ until ApplyPendingChanges saves it and raises
 * Change, so IsFpsAdequate keeps its value during a session unless that method is called.
 */
#include "spare/run/FpsController.h"

#include "base/Log.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"

namespace game {

void FpsController::OnCreated() { isFpsAdequate_ = Preferences::GetInt(PlayerPrefsKey, 0) == 1; }
void FpsController::OnStart() {
  KnownFromStart::OnStart();
  Object().KeepBetweenScenes();
}

void FpsController::OnSessionStart() {
  sessionDuration_ = 0;
  sessionFrames_ = 0;
  isSessionRecording_ = true;
  LogInfo("Start recording FPS session");
}

void FpsController::OnFrame() {
  if (!isSessionRecording_ || Clock::HasRested()) return;
  ++sessionFrames_;
  sessionDuration_ += Clock::RealFrameTime();  // real time, since a pause or slow motion does not depend on the device
}

void FpsController::OnSessionEnd() {
  if (!isSessionRecording_) return;
  isSessionRecording_ = false;
  const bool isMeasured = sessionDuration_ > 0;
  const float fps = isMeasured ? static_cast<float>(sessionFrames_) / sessionDuration_ : 0;
  // Without measured time, fps is 0, which must not count as too slow. A rate from 30 to 55 passes
  // neither test and leaves an earlier result pending.
  if (isMeasured && fps < FpsLower) pendingQualityChange_ = -1;
  if (fps > FpsHigher) pendingQualityChange_ = 1;
  LogInfo("End recording FPS session; result: {} FPS, {}", fps, pendingQualityChange_);
}

void FpsController::ApplyPendingChanges() {
  if (pendingQualityChange_ == 0) return;
  // The result stays pending afterwards, so a second call saves the same value again, but raises
  // no event because nothing changed.
  const bool adequate = pendingQualityChange_ > 0, changed = adequate != isFpsAdequate_;
  isFpsAdequate_ = adequate;
  Preferences::Set(PlayerPrefsKey, adequate ? 1 : 0);
  Preferences::Save();
  if (!changed) return;
  Change.Raise(isFpsAdequate_);
  LogInfo("FPS status changed to: IsFpsAdequate = {}", isFpsAdequate_ ? "True" : "False");
}

}  // namespace game
