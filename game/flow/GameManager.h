#pragma once
#include <optional>
#include <string>

#include "base/Event.h"
#include "game/Game.h"
#include "game/flow/GameplayAttemptState.h"
#include "game/kits/SingletonMB.h"

namespace sdk {
enum class ItemType;
}

namespace game {
enum class GamePhase;
enum class MoneyTransactionType;
enum class TransactionPlacementID;

// Owns the attempt at a level: starts it with the first request to play, delivers its win or failure once, and hands
// the end of the level to the scene flow.
class GameManager : public SingletonMB<GameManager> {
 public:
  Event<> onLevelStart, onLevelWon, onLevelFail;  // a popup that is shown in onLevelWon comes before the win panel
  Event<> OnRestart;                              // the player starts again after a failure; before the scene changes

  bool playClicked = false;  // the attempt has started
  bool levelPreparing = false;
  bool finished = false;  // success or failure is shown
  bool currentLevelWon = false;
  bool mainSceneReloadInProgress = false;  // the next change of scene leads straight back into a level
  bool isFromWorldLeaderboard = false;
  bool isOpenTower = false;
  bool isOpenMap = false;             // the player wants to see it before the next level
  std::optional<float> lostProgress;  // in percent: this lost level leads home, where the player's country takes it in
  // Set by the scene. After a long break, a win leads straight into the next level, and not to the player's country:
  // see LevelBreak. The country takes the win in at the next visit.
  bool visitsCountryAfterShortBreaks = false;
  int AttemptTryCount = 0;
  sdk::Properties analyticsDict;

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
  static void StoreWinForCountry();  // a level was won, and counts already
  // Tells analytics of coins that are earned, or spent when they are negative.
  static void CurrencyTransactionEvent(double coins, TransactionPlacementID placement);
  static void CurrencyTransactionEvent(double coins, sdk::ItemType currencyType, TransactionPlacementID placement,
                                       const std::string& subPlacement, MoneyTransactionType type);

  // Events for the buttons of a scene. The SDK has its own for the attempts of the game.
  void TrackLevelStarted() const { TrackLevel("LevelStarted"); }
  void TrackLevelWon() const { TrackLevel("LevelPassed"); }
  void TrackLevelFailed() const { TrackLevel("LevelFailed"); }
  void TrackSessionStart() const;

  int AttemptGeneration() const { return attempt_.Generation; }
  int AttemptLevelNumber() const { return attempt_.LevelNumber; }
  int AttemptAnalyticsLevel() const { return attempt_.AnalyticsLevel; }
  const std::optional<sdk::Properties>& AttemptStartProperties() const { return attempt_.StartProperties; }
  bool IsAttemptCurrent(int generation) const { return !levelPreparing && attempt_.IsCurrent(generation); }
  bool HasActiveAttempt() const { return attempt_.Started && !attempt_.Completed && !attempt_.Suspended; }
  bool TryCompleteAnalyticsAttempt() { return attempt_.TryComplete(); }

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
  Routine IntroduceShop();
  void StartAttempt(int generation);
  sdk::Properties DescribeStart() const;
  void BeginRestart();
  void RestartAfterBrokenVideo();

  GameplayAttemptState attempt_;
  bool restartPending_ = false;  // also while the chest room is open
  bool reloadInFlight_ = false;  // the level is being left
  bool levelWonDelivered_ = false;
  bool levelFailureDelivered_ = false;
  bool hasSeenAdvert_ = false;  // the player has just closed a video: no other advert follows before the next attempt
};

}  // namespace game
