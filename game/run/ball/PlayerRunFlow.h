#pragma once
#include <cstdint>
#include <functional>
#include <memory>

#include "base/Routine.h"
#include "base/Turn.h"
#include "game/common/Game.h"

namespace game {
class BallMotor;
class BallSquashStretch;
class BonusEndPlatformView;
class FSMManager;
class PlatformDestructionSystem;
class PlayerPresentation;
class PlayerRunTracking;
class PlayerPowerUpSystem;

class IPlayerRunFlowContext {
 public:
  virtual ~IPlayerRunFlowContext() = default;
  virtual void ReportFailure(int platformId, int lastPlatformId, std::int64_t value, bool newBest) = 0;
  virtual void ReportScoreAward(int amount) = 0;
  virtual void ReportComboAward(int amount, bool force) = 0;
  virtual BallMotor& BallMotorSystem() = 0;
  virtual BallSquashStretch& BallSquashStretchSystem() = 0;
  virtual bool& bonusEndLevel() = 0;
  virtual void BonusEndStarted() = 0;  // calls the functions that the scene has set
  virtual int& currentPlatformId() = 0;
  virtual PlatformDestructionSystem& Destruction() = 0;
  virtual Ref<Particles> extraSplashDeath() const = 0;
  virtual int& FeverCoinsCollected() = 0;
  virtual bool& isActive() = 0;
  virtual bool& isImmortal() = 0;
  virtual Ref<FSMManager> _fSMManager() const = 0;
  virtual bool& _onFever() = 0;
  virtual Ref<Body> m_rigidbody() const = 0;
  virtual PlayerPresentation& PlayerPresentationSystem() = 0;
  virtual PlayerRunTracking& PlayerRunTrackingSystem() = 0;
  virtual PlayerPowerUpSystem& PowerUps() = 0;
  virtual int& RewardCoinsCollected() = 0;
  virtual int& scoreInRow() = 0;
  virtual bool& setUpvelocity() = 0;
  virtual bool shakesAtDeath() const = 0;
  virtual RoutineHandle StartRoutine(Routine routine) = 0;
  virtual Transform& transform() = 0;
  virtual bool& winCheck() = 0;
};

// Controls the end of a run: death and revive, the finish, the bonus end, and the win with its reward. Reports each
// death and each win at most once.
class PlayerRunFlow {
 public:
  explicit PlayerRunFlow(IPlayerRunFlowContext& ball);

  int sessionsCount = 0;
  bool isLevelFinished = false;
  bool hasReachedFinishLine = false;
  // Set when a level begins: true if the score is above the stored best score. Nothing in this game reads it.
  bool isNewRecordMade = false;
  // False again when the bonus end is over. To ask whether the ball is below the finish, call IsBelowFinish.
  bool isBonusEndStarted = false;
  bool bonusEndUIContinue = false;    // the player was already offered to continue in this bonus end
  bool ShouldBlockCollision = false;  // contacts only make the ball bounce
  // The ball has reached the last platform of the bonus end, and the player has used no revive in the whole level.
  bool isPerfect = false;
  int coinsPaid = 0;  // paid for this win, without the rewards of missions

  // True from the beginning of the bonus end until the next level begins.
  bool IsBelowFinish() const { return isBonusEndStarted || player_.bonusEndLevel(); }
  bool IsFinishRoutinePending() const { return finishRoutinePending_; }
  // Returns the coins of this win that are already in the wallet. Coin counters subtract them until the win panel
  // opens. From then on, returns 0.
  int CoinsToShow() const;
  std::int64_t ScoreBefore() const { return scoreBefore_; }  // score of the earlier wins in a row
  // True while the player decides whether to continue downwards.
  bool IsChoicePending() const { return bonusChoicePending_; }

  void Fail(bool skipFS);
  void ManualDeath();
  bool IsDead() const { return deathPending_; }  // true until a revive or the next level
  bool CanRevive() const;
  void Revive();
  void Win(bool skipped, bool forceFromBonus);
  void StartBonusEnd();
  void StopBonusEnd(Ref<BonusEndPlatformView> bonusEndPlatform);
  void ShowDiskReward();
  void CloseChestRoom();
  // Call when the game goes to the background. Saves a win, or a new record in the endless tower.
  void KeepWhatCounts();
  // Saves the win if the ball has reached the finish. Call it if something interrupts the way from the finish to the
  // win.
  void KeepWin();
  void OnRestart();
  void SuspendForLevelTransition();
  void Dispose() { SuspendForLevelTransition(); }
  void ResetForNewLevel();

 private:
  bool IsOver() const { return suspended_ || completionPending_ || completionDelivered_; }

  void ShowDeath();
  Routine Die(bool skipEffects);
  void ScoreLastCombo();
  void EnterBonusEnd();
  void StopAtFinish();
  void ContinueBonusEnd(GameObject& platform);
  void EndBonusEnd(Ref<BonusEndPlatformView> platform);
  void BeginFinish(Ref<BonusEndPlatformView> platform);
  Routine FinishRun(Ref<BonusEndPlatformView> platform);
  Routine CountUp(std::int64_t from, std::int64_t to);
  void HitFinalPlatform(BonusEndPlatformView& platform);
  void OpenChestRoom(bool forceFromBonus);
  void OnLevelFinished(bool forceFromBonus);
  void StoreWin();
  void CompleteWin();
  void PayCoins();
  void AdvanceLevel();

  IPlayerRunFlowContext& player_;
  std::int64_t scoreBefore_;  // score of the earlier wins; the multiplier applies only to the points of this level
  bool suspended_ = false;
  bool deathPending_ = false;
  bool finishRoutinePending_ = false;
  bool bonusChoicePending_ = false;
  bool completionPending_ = false;
  bool completionDelivered_ = false, winStored_ = false;
  RoutineHandle finish_;
  Turn run_;  // changes when the run ends or restarts; cancels its callbacks
};

}  // namespace game
