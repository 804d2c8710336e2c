#pragma once
#include <vector>

#include "game/common/Game.h"
#include "game/common/helpers/View.h"

namespace game {
class NewWinPanel;
enum class GamePhase;
enum class PopupCompletion;

// Leads on from a won level: shows the win panel, then the climb in the leaderboard if it has news, then the map or the
// next level. Opens by itself in the phase SUCCESS.
class SuccessView : public View<SuccessView> {
 public:
  Ref<NewWinPanel> newWinPanel;  // null unless the popup "win-flow" is open
  Ref<Group> noStar;             // covers the level while the win panel is shown; may be null

  // Optional button that plays a video. It is enabled as soon as a video is available, and disabled after
  // m_TimerRewardedVideoButton seconds.
  Ref<Button> m_RVButton;
  Ref<Slider> m_VisualTimer;                     // if null, there is no time limit
  int m_TimerRewardedVideoButton = 5;            // seconds
  bool m_KeepRewardedVideoAfterTimerEnd = true;  // true: the disabled button stays visible

  void Init() override;
  void Show() override;
  void Hide() override;

  // The steps in their order. The buttons of each screen call them.
  void OnNewWinPanelNext();
  void AfterWorldLeaderboard(bool rewarded);  // rewarded: the player has watched a video and climbs once more
  void NoThanksWorldLeaderboard() { AfterWorldLeaderboard(false); }
  void ReleasePopup(PopupCompletion completion);             // called when the popup "win-flow" has closed
  bool IsAtLeaderboard() const { return isAtLeaderboard_; }  // true while the leaderboard of a win is shown

  void OnRVButton();
  virtual void OnRewardedVideoCompleted(bool) {}  // override to reward the player
  virtual void UpdateRewardedVideoInteractivity(bool interactable);
  virtual void OnRewardedVideoTimerEnd();

  // ---- for callers outside this game ----
  void OnContinueButton() {}  // does nothing; exists for the buttons of older scenes

 protected:
  void OnCreated() override;
  void OnStart() override;

 private:
  void OnPhaseChanged(GamePhase previous, GamePhase phase);
  void ShowNewWinPanel();
  void ShowNoStar(bool show);
  void LeaveNewWinPanel();
  Routine RestUntilShown();
  Routine OfferVideo();
  void ShowLeaderboard();
  void LeaveLeaderboard();

  std::vector<Ref<Group>> childrenRVButton_;  // groups on the button
  bool isAtLeaderboard_ = false;
};

}  // namespace game
