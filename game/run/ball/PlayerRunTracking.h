#pragma once
#include "game/common/Game.h"

namespace game {
class IPlayerRunTrackingContext {
 public:
  virtual ~IPlayerRunTrackingContext() = default;
  virtual int currentPlatformId() const = 0;
  virtual int FeverCoinsCollected() const = 0;
  virtual int feverCount() const = 0;
  virtual int RewardCoinsCollected() const = 0;
  virtual int scoreInRow() const = 0;
};

// The events of one level. Each level begins with a new one.
struct RunCounts {
  int reviveCount = 0;
  int feverCount = 0;
  int feverPlatformCount = 0;
  int boostUsed = 0;
  bool hasPassedFirstPlatform = false;
  int currentPlatformBounceCount = 0;
  int maxPlatformBounceCount = 0;
  int currentFeverPlatformPassed = 0;
};

// Counts the events of an attempt. At the end of the attempt, reports them to analytics, and the result to
// DynamicDifficulty. Numbers for these reports belong here, those about the finish and the reward in PlayerRunFlow, and
// those about the present fall in PlatformProgressTracker.
class PlayerRunTracking : public RunCounts {
 public:
  explicit PlayerRunTracking(IPlayerRunTrackingContext& ball) : player_(ball) {}

  int CoinsEarned() const;  // coins for a win, including collected coins
  bool IsOnFeverMode() const;
  void CheckFeverPlatformPassed();
  void ResetFeverPlatformPassed();
  void CheckPlatformBounceCount();
  void ResetCurrentPlatformBounceCount() { currentPlatformBounceCount = 0; }
  void LevelFinishTracking(bool win);
  // Call when the player is offered a revive: if the player then closes the game, DynamicDifficulty counts a loss.
  void NoteOpenLoss();
  void SuspendForLevelTransition() { suspended_ = true; }
  void ResetForNewLevel() {
    RunCounts::operator=({});
    suspended_ = false;
  }

 private:
  IPlayerRunTrackingContext& player_;
  bool suspended_ = false;
};

}  // namespace game
