#pragma once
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

  void Show() override { Show(false); }
  void Show(bool isBonus);
  void Hide() override;
  void CountWin();      // in the league, before anything is shown
  void CorrectScore();  // of a win that was counted before its score was final

 private:
  void ShowNewWinPanel();
  void OnNewWinPanelNext();
  void CountInLeague();
  void ShowLeaderboard();
  void OnLeaderboardVideo(bool watched);
  void LeaveLeaderboard();
  void GoOn();
  void ReleasePopup(PopupCompletion completion);

  bool isCounted_ = false;
};

}  // namespace game
