#pragma once
#include <vector>

#include "game/Game.h"
#include "game/kits/View.h"

namespace game {
class NewWinPanel;
enum class PopupCompletion;

// Leads from a won level on: the win panel, the climb in the leaderboard, and then the way to the map or into the next
// level.
class SuccessView : public View<SuccessView> {
 public:
  Ref<NewWinPanel> newWinPanel;  // while the popup "win-flow" is there
  Ref<Group> noStar;             // lies over the level while the win panel is there

  // A button for a video, which an author may add. It waits until there is one, and then for some seconds only.
  Ref<Button> m_RVButton;
  Ref<Slider> m_VisualTimer;           // without one there is no hurry
  int m_TimerRewardedVideoButton = 5;  // seconds
  bool m_KeepRewardedVideoAfterTimerEnd = true;

  void Init() override;
  void Show() override { Show(false); }
  void Show(bool isBonus);
  void Hide() override;
  void CountWin();      // in the league, before anything is shown
  void CorrectScore();  // of a win that was counted before its score was final

  // The steps on the way, for their buttons.
  void OnNewWinPanelNext();
  void AfterWorldLeaderboard(bool rewarded);  // rewarded: he climbs once more
  void NoThanksWorldLeaderboard() { AfterWorldLeaderboard(false); }
  void ReleasePopup(PopupCompletion completion);
  bool IsAtLeaderboard() const { return isAtLeaderboard_; }  // and waits until he has seen all that belongs to it

  void OnRVButton();
  virtual void OnRewardedVideoCompleted(bool) {}  // for views that give something for it
  virtual void UpdateRewardedVideoInteractivity(bool interactable);
  virtual void OnRewardedVideoTimerEnd();

  // ---- for callers outside this game ----
  void OnContinueButton() {}  // older scenes have such a button

 protected:
  void OnCreated() override;
  void OnStart() override;

 private:
  void ShowNewWinPanel();
  void ShowNoStar(bool show);
  void LeaveNewWinPanel();
  Routine RestUntilShown();
  Routine OfferVideo();
  void CountInLeague();
  void ShowLeaderboard();
  void LeaveLeaderboard();

  std::vector<Ref<Group>> childrenRVButton_;  // what lies on it
  bool isCounted_ = false, isAtLeaderboard_ = false;
};

}  // namespace game
