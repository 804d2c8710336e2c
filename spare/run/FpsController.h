#pragma once
#include "base/Event.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// Measures the frame rate between OnSessionStart and OnSessionEnd. ApplyPendingChanges then stores whether the frame
// rate of this device is good enough.
class FpsController : public KnownFromStart<FpsController> {
 public:
  static constexpr float FpsLower = 30, FpsHigher = 55;  // below FpsLower is too slow, above FpsHigher is good enough
  static constexpr const char* PlayerPrefsKey = "FpsController_qualityLevel";

  Event<bool> Change;  // with the new value of IsFpsAdequate

  bool IsFpsAdequate() const { return isFpsAdequate_; }
  void OnSessionStart();
  void OnSessionEnd();
  void ApplyPendingChanges();

 protected:
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;

 private:
  bool isFpsAdequate_ = false;
  bool isSessionRecording_ = false;
  float sessionDuration_ = 0;
  int sessionFrames_ = 0;
  int pendingQualityChange_ = 0;  // the latest clear result: -1 too slow, 1 good enough
};

}  // namespace game
