#pragma once
#include "base/Event.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {
struct EndlessModeSettings;
class PlatformData;

// The endless tower. Adds rings of authored levels below the ball, and changes the colours of the scene from time to
// time.
class EndlessGenerator : public SingletonMB<EndlessGenerator>, public SurvivesLevelChange {
 public:
  // Raised when an endless run begins. PreStartScreen also raises it before each level, and when the player switches
  // between the level and the endless tower.
  inline static Event<> OnStateChanged;
  inline static Event<> OnEndlessLevelIncrease;

  const EndlessModeSettings* settings = nullptr;  // lives as long as the game
  float deltaYSpawn = 90;                         // distance below the ball up to which the tower is built
  int level = 1;                                  // increases with each change of colours

  static bool IsActive() { return isActive; }  // true during an endless run
  static bool IsSelected();                    // true if the player has chosen the endless tower; also during the run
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
