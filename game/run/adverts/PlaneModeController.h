#pragma once
#include <functional>
#include <string>

#include "base/Record.h"
#include "game/common/Game.h"

namespace sdk {
struct MorvikTevlaInitCallbackResult;
}

namespace game {

// What a player can do without a connection. The names are keys of the remote tuning.
struct PlaneModeConfig {
  bool PlaneModeEnabled = true;
  int AllowedGames = 1;  // how many runs a player can begin before levels need a connection
  bool InGamePopupEnabled = true;
  float CheckConnectionInterval = 3;  // seconds, while online
  float AutoReconnectInterval = 1;    // seconds, while offline
  std::string TopText = "You are not connected to the internet";
  std::string BottomText = "Please connect to continue playing";
  static const base::Record& Fields();
};

// Levels need a connection. Without one, a popup appears in place of the start of a level, or covers the running level.
// It covers nothing from the finish line on: there it waits for the next level.
// Before a run and after a lost one, the player can leave the popup for home: map, settings and second mode need no
// connection.
// Lives as long as the program. Without a controller, every level can start.
class PlaneModeController : public Component {
 public:
  Ref<GameObject> popUpBlocker;  // covers the screen; hidden at first
  Ref<Rect> popupTryAgainButton;
  Ref<Label> topText, bottomText;
  Ref<Button> homeButton;  // active while the player can leave the popup for home; may be null

  static Ref<PlaneModeController> Instance();
  static bool IsShown();  // true while the popup covers the screen and blocks all input below it

  // Calls back at once if a level may start. Otherwise shows the popup and never calls back: when the popup has closed,
  // the player has to start the level again.
  static void TryStartGame(std::function<void()> onStart);
  // Sets the callbacks of a running level, in place of earlier ones. If the loss of the connection is already known,
  // shows the popup at once and later calls only `onReconnected`.
  static void RegisterToInGameDisconnection(std::function<void()> onDisconnected, std::function<void()> onReconnected);
  // Removes the callbacks and hides the popup, without calling them.
  static void UnregisterFromInGameDisconnection();

  void ManualRetryConnection();                      // called by the popup's button
  void GoHome();                                     // called by `homeButton` and the back key
  bool VSCompleted() const { return vsCompleted_; }  // true once the tuning has been read; defaults apply before
  void ShowTexts(const PlaneModeConfig& config);

 protected:
  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void OnMorvikTevlaInitFinished(const sdk::MorvikTevlaInitCallbackResult&) { ReadConfig(); }
  void ReadConfig();
  void LiftWhatIsSwitchedOff();
  bool NeedsConnection() const;
  bool WatchesRuns() const;
  void StopWatching();
  static bool CanGoHome();
  void OfferWayHome();
  Routine ReadConfigLater();
  Routine WatchConnection();
  Routine ShakeTryAgainButton();
  void ShowInGamePopup();
  void HideInGamePopup(bool callBack);
  void ShowPopup(bool show);
  void TrackPopup(const std::string& name) const;

  PlaneModeConfig config_;
  bool vsCompleted_ = false;
  bool isCurrentlyOnline_ = true;
  bool isInGamePopupOpen_ = false;
  std::function<void()> onInGameDisconnection_, onInGameReconnection_;
  Vec2 popupTryAgainButtonAnchoredPos_;  // the shake starts here
  RoutineHandle tracker_, shake_;
};

}  // namespace game
