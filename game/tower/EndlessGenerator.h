#pragma once
#include "base/Event.h"
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"
#include "game/kits/SingletonMB.h"

namespace game {
struct EndlessModeSettings;
class PlatformData;

// The tower without an end: it grows below the ball, out of hand-made levels, and changes its colours on the way.
class EndlessGenerator : public SingletonMB<EndlessGenerator>, public SurvivesLevelChange {
 public:
  inline static Event<> OnStateChanged;  // a run or its screen before begins; others raise it too
  inline static Event<> OnEndlessLevelIncrease;

  const EndlessModeSettings* settings = nullptr;  // lives as long as the game
  float deltaYSpawn = 90;                         // how far below the ball the tower is ready
  int level = 1;                                  // one more with each change of colours

  static bool IsActive() { return isActive; }  // an endless run is on
  static bool IsSelected();                    // the next run will be one
  static bool IsAvailable() { return IsActive() || IsSelected(); }
  static void ResetSession() { isActive = false; }
  void Run();
  void SetPreStartCamera();

  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::Endless; }
  void SuspendForLevelTransition() override;
  void PrepareForNewLevel() override;

 protected:
  void OnEnabled() override;
  void OnStart() override { PrepareForNewLevel(); }
  void OnFrame() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void ChooseLevel();
  const PlatformData* NextPlatform();
  void ChangeColours();
  void SpawnPlatform();
  void RefreshColours();

  inline static bool isActive = false;
  bool isRunning_ = false;
  float lastSpawnPosition_ = 0;
  int lastPlatformLevelSwitch_ = 0;
  int currentBatchId_ = 0, currentLevelId_ = 0, currentLevelPlatformsId_ = 0;
};

}  // namespace game
