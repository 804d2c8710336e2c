#pragma once
#include <optional>
#include <string>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/run/flow/GameplayAttemptState.h"

namespace sdk {
enum class ItemType;
}

namespace game {
enum class GamePhase;
enum class MoneyTransactionType;
enum class TransactionPlacementID;

// What GameManager tells about one level. Each level begins with a new one.
struct LevelFlags {
  bool playClicked = false;  // the attempt has started
  bool levelPreparing = false;
  bool finished = false;  // success or failure is shown
  bool currentLevelWon = false;
  bool mainSceneReloadInProgress = false;  // the next change of scene leads directly into a level
  bool isFromWorldLeaderboard = false;
  bool isOpenTower = false;
  bool isOpenMap = false;  // the player wants to go to the home screen before the next level
  // How much of a lost level the player has completed, in percent. If set, the player returns to the home screen
  // instead of starting again, and the player's country grows by this part of a level.
  std::optional<float> lostProgress = {};
  sdk::Properties analyticsDict = {};
};

// Owns the attempt at a level: starts it with the first request to play, delivers its win or failure, and then lets the
// SceneLoader leave the level. After a revive, the attempt continues and may fail again.
class GameManager : public SingletonMB<GameManager>, public LevelFlags {
 public:
  // If a subscriber of onLevelWon opens a popup, the popup appears before the win panel.
  Event<> onLevelStart, onLevelWon, onLevelFail;
  Event<> OnRestart;  // raised when the player leaves a lost level, before the scene changes

  int AttemptTryCount = 0;

  void OnPlayClicked();
  void LevelWon();
  void LevelFailed();
  void ResumeAfterRevive();
  void RestartGame();
  void ManualRestartGame();
  void ReloadScene();
  void ReloadOnWin();
  void ResetManagers();
  void PrepareForNewLevel();
  void CompleteLevelPreparation();
  void SuspendForLevelTransition();
  static int IncrementTryCount(int level);
  static bool LeadsToCountry();  // true while a win is shown after which the player sees the country grow
  // Reports earned coins to analytics, or spent coins if `coins` is negative.
  static void CurrencyTransactionEvent(double coins, TransactionPlacementID placement);
  static void CurrencyTransactionEvent(double coins, sdk::ItemType currencyType, TransactionPlacementID placement,
                                       const std::string& subPlacement, MoneyTransactionType type);

  int AttemptGeneration() const { return attempt_.Generation; }
  int AttemptLevelNumber() const { return attempt_.LevelNumber; }
  int AttemptAnalyticsLevel() const { return attempt_.AnalyticsLevel; }
  const std::optional<sdk::Properties>& AttemptStartProperties() const { return attempt_.StartProperties; }
  bool IsAttemptCurrent(int generation) const { return !levelPreparing && attempt_.IsCurrent(generation); }
  bool HasActiveAttempt() const { return attempt_.Started && !attempt_.Completed && !attempt_.Suspended; }
  bool TryCompleteAnalyticsAttempt() { return attempt_.TryComplete(); }

  // ---- for callers outside this game ----
  // Send an analytics event, for example when a button is pressed. The game itself does not call these functions:
  // the SDK already reports each attempt with its own events.
  void TrackLevelStarted() const { TrackLevel("LevelStarted"); }
  void TrackLevelWon() const { TrackLevel("LevelPassed"); }
  void TrackLevelFailed() const { TrackLevel("LevelFailed"); }
  void TrackSessionStart() const;

 protected:
  void OnCreated() override;
  void OnStart() override;
  void OnDestroyed() override;

 private:
  void TrackLevel(const std::string& name) const;
  bool SkipsMap() const;
  std::string LevelText() const;
  void WatchConnection();
  void OnPhaseChanged(GamePhase previous, GamePhase phase);
  bool IsShopLevel();
  Routine IntroduceShop();
  void StartAttempt(int generation);
  sdk::Properties DescribeStart() const;
  void BeginRestart();
  void RestartAfterBrokenVideo();

  struct Level {
    bool isRestarting = false;  // a restart has begun, or waits until the chest room is closed
    bool isBeingLeft = false;
    bool isWonDelivered = false, isFailureDelivered = false;
    bool hasSeenAdvert = false;  // the player has closed a video; no other advert comes before the next attempt
  };
  Level level_;  // new in each level, like LevelFlags
  GameplayAttemptState attempt_;
  int levelWithoutShop_ = -1;  // the last level at which the shop was put off; it does not open there after a failure
};

}  // namespace game
