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
  virtual Ref<FSMManager> fsmManager() const = 0;
  virtual bool& onFever() = 0;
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

// How far the run of one level has come. Each level begins with a new one.
struct RunProgress {
  // The stages follow each other, except that a revive leads back to Running, and CONTINUE back to BelowFinish.
  enum class Stage {
    Running,
    Dead,
    BelowFinish,  // the ball falls through the multipliers
    Choosing,     // the player decides whether to continue downwards
    Finishing,    // the points are multiplied and counted; nothing can prevent the win any more
    Winning,      // adverts and the chest room come before the win panel
    Won,
  };
  Stage stage = Stage::Running;
  bool isLeft = false;  // the player has left the level, at any stage; from then on, nothing happens
  bool isWinStored = false;
  // Set when a level begins: true if the score is above the stored best score. Nothing in this game reads it.
  bool isNewRecordMade = false;
  bool bonusEndUIContinue = false;    // the player was already offered to continue in this bonus end
  bool ShouldBlockCollision = false;  // contacts only make the ball bounce
  // The ball has reached the last platform of the bonus end, and the player has used no revive in the whole level.
  bool isPerfect = false;
  int coinsPaid = 0;             // paid for this win, without the rewards of missions
  std::int64_t scoreBefore = 0;  // score of the earlier wins in a row; the multiplier does not apply to it
};

// Controls the end of a run: death and revive, the finish, the bonus end, and the win with its reward. Reports each
// death and each win at most once.
class PlayerRunFlow {
 public:
  using Stage = RunProgress::Stage;
  explicit PlayerRunFlow(IPlayerRunFlowContext& ball);

  int sessionsCount = 0;

  const RunProgress& Progress() const { return progress_; }
  void SetProgress(const RunProgress& progress) { progress_ = progress; }  // for tests
  bool IsDead() const { return progress_.stage == Stage::Dead; }
  bool hasReachedFinishLine() const { return progress_.stage >= Stage::BelowFinish; }
  bool isBonusEndStarted() const { return progress_.stage == Stage::BelowFinish || progress_.stage == Stage::Choosing; }
  bool IsFinishRoutinePending() const { return progress_.stage >= Stage::Finishing; }
  bool isLevelFinished() const { return progress_.stage == Stage::Won; }
  // True from the beginning of the bonus end until the next level begins.
  bool IsBelowFinish() const { return isBonusEndStarted() || player_.bonusEndLevel(); }
  // Returns the coins of this win that are already in the wallet. Coin counters subtract them until the win panel
  // opens. From then on, returns 0.
  int CoinsToShow() const;

  void Fail(bool skipFS);
  void ManualDeath();
  bool CanRevive() const;
  void Revive();
  void Win(bool skipped, bool forceFromBonus);
  void StartBonusEnd();
  void StopBonusEnd(Ref<BonusEndPlatformView> bonusEndPlatform);
  void AwaitDisk();  // call when the ball has landed on the reward disk: from now on, the win is saved in any case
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
  RunProgress progress_;
  RoutineHandle finish_;
  Turn run_;  // changes when the run ends or restarts; cancels its callbacks
};

}  // namespace game
