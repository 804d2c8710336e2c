#pragma once
#include "base/Event.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Measures the frame rate of a session, and stores whether it is good enough on this device.
class FpsController : public KnownFromStart<FpsController> {
 public:
  static constexpr float FpsLower = 30, FpsHigher = 55;  // below FpsLower is too slow, above FpsHigher is good enough
  static constexpr const char* PlayerPrefsKey = "FpsController_qualityLevel";

  Event<bool> Change;  // with the new state

  bool IsFpsAdequate() const { return isFpsAdequate_; }
  void OnSessionStart();
  void OnSessionEnd();
  void ApplyPendingChanges();  // applies the results of the measured sessions

 protected:
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;

 private:
  bool isFpsAdequate_ = false;
  bool isSessionRecording_ = false;
  float sessionDuration_ = 0;
  int sessionFrames_ = 0;
  int pendingQualityChange_ = 0;  // -1: the last session was too slow; 1: it was fast enough
};

}  // namespace game
