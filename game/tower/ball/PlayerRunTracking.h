#pragma once
#include "game/Game.h"

namespace game {
class IPlayerRunTrackingContext {
 public:
  virtual ~IPlayerRunTrackingContext() = default;
  virtual int currentPlatformId() const = 0;
  virtual int FeverCoinsCollected() const = 0;
  virtual int m_FeverCount() const = 0;
  virtual int RewardCoinsCollected() const = 0;
  virtual int scoreInRow() const = 0;
};

// Counts what happens in an attempt, and reports it at its end to analytics and to the difficulty of the next levels.
class PlayerRunTracking {
 public:
  explicit PlayerRunTracking(IPlayerRunTrackingContext& ball) : player(ball) {}

  int reviveCount = 0;
  int feverCount = 0;
  int feverPlatformCount = 0;
  int boostUsed = 0;
  bool m_HasPassedFirstPlatform = false;
  int m_CurrentPlatformBounceCount = 0;
  int m_MaxPlatformBounceCount = 0;
  int m_CurrentFeverPlatformPassed = 0;

  int CoinsEarned() const;  // for a win, with what was collected
  bool IsOnFeverMode() const;
  void CheckFeverPlatformPassed();
  void ResetFeverPlatformPassed();
  void CheckPlatformBounceCount();
  void ResetCurrentPlatformBounceCount() { m_CurrentPlatformBounceCount = 0; }
  void LevelFinishTracking(bool win);
  void SuspendForLevelTransition() { suspended = true; }
  void ResetForNewLevel();

 private:
  IPlayerRunTrackingContext& player;
  bool suspended = false;
};

}  // namespace game
