#pragma once
#include "base/Event.h"
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"
#include "game/kits/SingletonMB.h"

namespace game {
struct EndlessModeSettings;
class PlatformData;

// The endless tower. It builds rings from authored levels below the ball, and changes its colours from time to time.
class EndlessGenerator : public SingletonMB<EndlessGenerator>, public SurvivesLevelChange {
 public:
  // Raised when the run begins, and on the screen before it. Other classes raise it, too.
  inline static Event<> OnStateChanged;
  inline static Event<> OnEndlessLevelIncrease;

  const EndlessModeSettings* settings = nullptr;  // lives as long as the game
  float deltaYSpawn = 90;                         // distance below the ball up to which the tower is built
  int level = 1;                                  // increases with each change of colours

  static bool IsActive() { return isActive; }  // true during an endless run
  static bool IsSelected();                    // true if the next run will be endless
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
