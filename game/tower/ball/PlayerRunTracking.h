#pragma once
#include "game/Game.h"

namespace game {
class IPlayerRunTrackingContext {
 public:
  virtual ~IPlayerRunTrackingContext() = default;
  virtual int currentPlatformId() const = 0;
  virtual int FeverCoinsCollected() const = 0;
  virtual int _feverCount() const = 0;
  virtual int RewardCoinsCollected() const = 0;
  virtual int scoreInRow() const = 0;
};

// Counts what happens in an attempt, and reports it at its end to analytics and to the difficulty of the next levels.
class PlayerRunTracking {
 public:
  explicit PlayerRunTracking(IPlayerRunTrackingContext& ball) : player_(ball) {}

  int reviveCount = 0;
  int feverCount = 0;
  int feverPlatformCount = 0;
  int boostUsed = 0;
  bool hasPassedFirstPlatform = false;
  int currentPlatformBounceCount = 0;
  int maxPlatformBounceCount = 0;
  int currentFeverPlatformPassed = 0;

  int CoinsEarned() const;  // for a win, with what was collected
  bool IsOnFeverMode() const;
  void CheckFeverPlatformPassed();
  void ResetFeverPlatformPassed();
  void CheckPlatformBounceCount();
  void ResetCurrentPlatformBounceCount() { currentPlatformBounceCount = 0; }
  void LevelFinishTracking(bool win);
  void NoteOpenLoss();  // the player is asked whether he goes on
  void SuspendForLevelTransition() { suspended_ = true; }
  void ResetForNewLevel();

 private:
  IPlayerRunTrackingContext& player_;
  bool suspended_ = false;
};

}  // namespace game
