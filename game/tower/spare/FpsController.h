#pragma once
#include "base/Event.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Measures how smoothly a stretch of play runs, and remembers whether that is good enough on this device.
class FpsController : public KnownFromStart<FpsController> {
 public:
  static constexpr float FpsLower = 30, FpsHigher = 55;  // slower is too slow, faster is good enough
  static constexpr const char* PlayerPrefsKey = "FpsController_qualityLevel";

  Event<bool> Change;  // with the new state

  bool IsFpsAdequate() const { return isFpsAdequate_; }
  void OnSessionStart();
  void OnSessionEnd();
  void ApplyPendingChanges();  // of the measured sessions

 protected:
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;

 private:
  bool isFpsAdequate_ = false;
  bool isSessionRecording_ = false;
  float sessionDuration_ = 0;
  int sessionFrames_ = 0;
  int pendingQualityChange_ = 0;  // -1: it was too slow; 1: it was fast
};

}  // namespace game
