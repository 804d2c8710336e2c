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

// The gate in front of a level for who plays without a connection, and a popup over the run when the connection goes.
// Lives as long as the program. Without one, everything is allowed.
class PlaneModeController : public Component {
 public:
  Ref<GameObject> popUpBlocker;  // covers the screen; hidden at first
  Ref<Rect> popupTryAgainButton;
  Ref<Label> topText, bottomText;

  static Ref<PlaneModeController> Instance();

  // Calls back at once, or shows why not.
  static void TryStartGame(std::function<void()> onStart);
  // While a level runs. Registering replaces what was there; unregistering hides the popup without a call. Who
  // registers while the connection is still gone sees the popup at once, and hears only when it is back.
  static void RegisterToInGameDisconnection(std::function<void()> onDisconnected, std::function<void()> onReconnected);
  static void UnregisterFromInGameDisconnection();

  void ManualRetryConnection();                      // of the popup's button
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
  void KeepBackKey();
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
