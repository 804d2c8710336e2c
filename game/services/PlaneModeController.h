#pragma once
#include <functional>
#include <string>

#include "base/Record.h"
#include "game/Game.h"

namespace sdk {
struct MorvikTevlaInitCallbackResult;
}

namespace game {

// What a player without a connection may do. The keys are those of the remote tuning.
struct PlaneModeConfig {
  bool PlaneModeEnabled = true;
  int AllowedGames = 1;  // can be started offline
  bool InGamePopupEnabled = true;
  float CheckConnectionInterval = 3;  // seconds, while online
  float AutoReconnectInterval = 1;    // seconds, while offline
  std::string TopText = "You are not connected to the internet";
  std::string BottomText = "Please connect to continue playing";
  static const base::Record& Fields();
};

// Asks for a connection before a level starts, and covers the level with the same popup when the connection goes. The
// popup leads home as long as no run has begun: map, settings and second mode need no connection. Lives as long as the
// program. Without a controller, everything is allowed.
class PlaneModeController : public Component {
 public:
  Ref<GameObject> popUpBlocker;  // covers the screen; hidden at first
  Ref<Rect> popupTryAgainButton;
  Ref<Label> topText, bottomText;
  Ref<Button> homeButton;  // there while the popup can be left for home; may be missing

  static Ref<PlaneModeController> Instance();
  static bool IsShown();  // the popup covers the screen, and the player can do nothing below it

  // Calls back at once, or shows why not.
  static void TryStartGame(std::function<void()> onStart);
  // While a level runs. Registering replaces what was there; unregistering hides the popup without a call. Who
  // registers while the connection is still gone sees the popup at once, and hears only when it is back.
  static void RegisterToInGameDisconnection(std::function<void()> onDisconnected, std::function<void()> onReconnected);
  static void UnregisterFromInGameDisconnection();

  void ManualRetryConnection();                      // of the popup's button
  void GoHome();                                     // of `homeButton`, and the back key does the same
  bool VSCompleted() const { return vsCompleted_; }  // the tuning has been read; before that, the usual values hold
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
  Vec2 popupTryAgainButtonAnchoredPos_;  // from which it shakes
  RoutineHandle tracker_, shake_;
};

}  // namespace game
