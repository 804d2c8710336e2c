#include "game/flow/SuccessView.h"

#include <utility>

#include "game/config/FeatureManager.h"
#include "game/config/LeagueConfigs.h"
#include "game/config/ServiceConfigs.h"
#include "game/flow/GameManager.h"
#include "game/meta/rewards/leagues/DynamicLeaderboardController.h"
#include "game/tower/ball/mc.h"
#include "game/ui/hud/GameplayHudController.h"
#include "game/ui/hud/NewWinPanel.h"
#include "game/ui/hud/UI.h"
#include "game/ui/popups/PopupManager.h"
#include "game/ui/popups/ScenePopupBindings.h"

namespace game {
constexpr const char* popupId = "win-flow";

void SuccessView::Show(bool) {
  const auto opened = [this](NewWinPanel&) { ShowNewWinPanel(); };
  const auto released = [this](PopupCompletion completion) { ReleasePopup(completion); };
  if (!ScenePopupBindings::Show<NewWinPanel>(*this, popupId, opened, released)) return ShowNewWinPanel();
  // The level must not show through before it.
  if (const Ref<PopupManager> popups = PopupManager::Instance()) {
    popups->PresentImmediately(ScenePopupBindings::HandleFor(*this, popupId));
  }
}

void SuccessView::ShowNewWinPanel() {
  View::Show();
  if (const Ref<UI> ui = UI::Instance(); ui && ui->Hud()) ui->Hud()->HideEverything();
  if (!std::exchange(isCounted_, false)) CountInLeague();
  if (!newWinPanel) return OnNewWinPanelNext();
  newWinPanel->Next.Add(this, &SuccessView::OnNewWinPanelNext);
  newWinPanel->Show();
}

void SuccessView::OnNewWinPanelNext() {
  if (newWinPanel) {
    newWinPanel->Next.Remove(this, &SuccessView::OnNewWinPanelNext);
    newWinPanel->Hide();
  }
  ShowLeaderboard();
}

// ---- the climb, and for a video another one ----

static Ref<DynamicLeaderboardController> Leaderboard() {
  const bool isOn = FeatureManager::Config().WorldLeaderboard && Config<KWZLeagueConfig>().Enabled;
  return isOn ? DynamicLeaderboardController::Instance() : nullptr;
}

void SuccessView::CountInLeague() {
  if (const Ref<DynamicLeaderboardController> board = Leaderboard()) board->CountLevel(mc::Score());
}

void SuccessView::CountWin() {
  CountInLeague();
  isCounted_ = true;
}

void SuccessView::CorrectScore() {
  const Ref<DynamicLeaderboardController> board = Leaderboard();
  if (isCounted_ && board) board->CorrectScore(mc::Score());
}

void SuccessView::ShowLeaderboard() {
  const Ref<DynamicLeaderboardController> board = Leaderboard();
  if (!board) return GoOn();
  board->Next.Add(this, &SuccessView::GoOn);
  board->RvWatch.Add(this, &SuccessView::OnLeaderboardVideo);
  board->ShowDynamicLeaderboard();
}

void SuccessView::OnLeaderboardVideo(bool watched) {
  LeaveLeaderboard();
  if (!watched) return GoOn();
  CountInLeague();
  ShowLeaderboard();
}

void SuccessView::LeaveLeaderboard() {
  const Ref<DynamicLeaderboardController> board = DynamicLeaderboardController::Instance();
  if (!board) return;
  board->Next.Remove(this, &SuccessView::GoOn);
  board->RvWatch.Remove(this, &SuccessView::OnLeaderboardVideo);
}

void SuccessView::GoOn() {
  LeaveLeaderboard();
  if (const Ref<GameManager> game = GameManager::Instance()) game->RestartGame();
}

void SuccessView::Hide() {
  if (ScenePopupBindings::IsShowing(*this, popupId)) {
    ScenePopupBindings::Hide(*this, popupId);
    return ResetPresentation();
  }
  View::Hide();
}

void SuccessView::ReleasePopup(PopupCompletion) {
  ResetPresentation();
  LeaveLeaderboard();
  if (newWinPanel) newWinPanel->Next.Remove(this, &SuccessView::OnNewWinPanelNext);
}

}  // namespace game
