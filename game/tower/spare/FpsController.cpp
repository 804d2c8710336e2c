#include "game/tower/spare/FpsController.h"

#include "base/Log.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"

namespace game {
namespace {
constexpr float FpsLower = 30, FpsHigher = 55;
constexpr const char* PlayerPrefsKey = "FpsController_qualityLevel";
}  // namespace

void FpsController::OnCreated() { isFpsAdequate = Preferences::GetInt(PlayerPrefsKey, 0) == 1; }
void FpsController::OnStart() { Object().KeepBetweenScenes(); }

void FpsController::OnSessionStart() {
  sessionDuration = 0;
  sessionFrames = 0;
  isSessionRecording = true;
  LogInfo("Start recording FPS session");
}

void FpsController::OnFrame() {
  if (!isSessionRecording) return;
  ++sessionFrames;
  sessionDuration += Clock::FrameTime();
}

void FpsController::OnSessionEnd() {
  if (!isSessionRecording) return;
  isSessionRecording = false;
  if (sessionDuration <= 0) return;  // nothing was measured
  const float fps = static_cast<float>(sessionFrames) / sessionDuration;
  if (fps < FpsLower) pendingQualityChange = -1;
  if (fps > FpsHigher) pendingQualityChange = 1;
  LogInfo("End recording FPS session; result: {} FPS, {}", fps, pendingQualityChange);
}

void FpsController::ApplyPendingChanges() {
  if (pendingQualityChange == 0) return;
  const bool adequate = pendingQualityChange > 0, changed = adequate != isFpsAdequate;
  isFpsAdequate = adequate;
  Preferences::Set(PlayerPrefsKey, adequate ? 1 : 0);
  Preferences::Save();
  if (!changed) return;
  Change.Raise(isFpsAdequate);
  LogInfo("FPS status changed to: IsFpsAdequate = {}", isFpsAdequate);
}

}  // namespace game
