#include "game/home/leagues/SuccessView.h"

#include <utility>

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Slider.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/home/leagues/DynamicLeaderboardController.h"
#include "game/home/mapchests/TrophiesRoadManager.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/ball/mc.h"
#include "game/run/finish/NewWinPanel.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/hud/GameplayHudController.h"
#include "game/run/hud/UI.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
using sdk::MorvikTevla;
constexpr const char* popupId = GamePopupRequests::WinFlow;

static Ref<DynamicLeaderboardController> Leaderboard() {
  return DynamicLeaderboardController::HasAppeared() ? DynamicLeaderboardController::Instance() : nullptr;
}

void SuccessView::OnCreated() {
  View::OnCreated();
  FSMManager::onGamePhaseChanged.Add(this, &SuccessView::OnPhaseChanged);
  ShowNoStar(false);
  if (m_RVButton) m_RVButton->Clicked.Add(this, &SuccessView::OnRVButton);
}

void SuccessView::Init() {
  View::Init();
  if (m_VisualTimer) m_VisualTimer->Object().SetActive(false);
  childrenRVButton_.clear();
  if (!m_RVButton) return;
  for (const Transform* child : m_RVButton->Place().Children()) {
    const Ref<Group> group = child->Object().Get<Group>();
    childrenRVButton_.push_back(group ? group : Ref<Group>(child->Object().Add<Group>()));
  }
}

void SuccessView::OnStart() {
  Instance();  // registers the instance, so that other classes find it while it is inactive
  if (group) StartRoutine(RestUntilShown());
}

// Deactivates the view's object until the view is shown. Call it only for a view with its own group: other views share
// their object with something else.
Routine SuccessView::RestUntilShown() {
  co_await NextFrame();
  if (!isVisible()) Object().SetActive(false);
}

void SuccessView::OnPhaseChanged(GamePhase, GamePhase phase) {
  if (phase == GamePhase::SUCCESS) Show();
  if (phase == GamePhase::END) Hide();
}

void SuccessView::Show() {
  const auto opened = [this](NewWinPanel&) { ShowNewWinPanel(); };
  const auto released = [this](PopupCompletion completion) { ReleasePopup(completion); };
  if (!ScenePopupBindings::Show<NewWinPanel>(*this, popupId, opened, released)) return ShowNewWinPanel();
  if (!PopupManager::Instance()) return;  // in a scene without popups
  const auto goOn = [] {
    const Ref<GameManager> game = GameManager::Instance();
    if (game && game->finished) game->RestartGame();
  };
  // The win is stored already. If the panel cannot open, the game continues without it as soon as the phase has
  // changed.
  ScenePopupBindings::WhenItFails(*this, popupId, [this, goOn] { CallAfter(this, RealSeconds(0), goOn); });
}

void SuccessView::ShowNewWinPanel() {
  View::Show();
  if (const Ref<UI> ui = Expected<UI>(); ui && ui->Hud()) ui->Hud()->HideEverything();
  if (m_RVButton) StartRoutine(OfferVideo());
  if (!newWinPanel) return OnNewWinPanelNext();
  ShowNoStar(true);
  const Ref<DynamicLeaderboardController> board = Leaderboard();
  newWinPanel->offersVideo = !board || !board->HasOnlyVideo();
  newWinPanel->Next.Add(this, &SuccessView::OnNewWinPanelNext);
  newWinPanel->Show();
}

void SuccessView::OnNewWinPanelNext() {
  LeaveNewWinPanel();
  const Ref<DynamicLeaderboardController> board = Leaderboard();
  board && !board->IsDue() ? NoThanksWorldLeaderboard() : ShowLeaderboard();
}

void SuccessView::LeaveNewWinPanel() {
  ShowNoStar(false);
  if (!newWinPanel) return;
  newWinPanel->Next.Remove(this, &SuccessView::OnNewWinPanelNext);
  newWinPanel->Hide();
}

void SuccessView::ShowNoStar(bool show) {
  if (!noStar) return;
  noStar->SetAlpha(show ? 1 : 0);
  noStar->SetInteractable(show);
  noStar->SetBlocksTouches(show);
}

// ---- the offer of a video ----

Routine SuccessView::OfferVideo() {
  m_RVButton->Object().SetActive(true);
  UpdateRewardedVideoInteractivity(false);
  co_await Until(MorvikTevla::IsRewardedVideoAvailable);
  UpdateRewardedVideoInteractivity(true);
  if (!m_VisualTimer) co_return;
  const auto seconds = static_cast<float>(m_TimerRewardedVideoButton);
  m_VisualTimer->SetMaximum(seconds);
  m_VisualTimer->SetValue(seconds);
  for (float left = seconds; left >= 0;) {
    co_await NextFrame();
    left -= Clock::FrameTime();
    m_VisualTimer->SetValue(left);
  }
  OnRewardedVideoTimerEnd();
}

void SuccessView::OnRVButton() {
  const Ref<SuccessView> self = this;
  const auto completed = [self](bool watched) {
    if (self) self->OnRewardedVideoCompleted(watched);
  };
  MorvikTevla::ShowRewardedVideo(completed, "");
}

void SuccessView::UpdateRewardedVideoInteractivity(bool interactable) {
  if (m_RVButton) m_RVButton->SetInteractable(interactable);
  if (m_VisualTimer) m_VisualTimer->Object().SetActive(interactable);
  for (const Ref<Group>& child : childrenRVButton_) {
    if (child) child->SetAlpha(interactable ? 1 : 0.5f);
  }
}

void SuccessView::OnRewardedVideoTimerEnd() {
  if (!m_RVButton) return;
  m_RVButton->SetInteractable(false);
  if (!m_KeepRewardedVideoAfterTimerEnd) m_RVButton->Object().SetActive(false);
}

// ---- the climb in the leaderboard ----

void SuccessView::ShowLeaderboard() {
  const Ref<DynamicLeaderboardController> board = Leaderboard();
  if (!board) return NoThanksWorldLeaderboard();
  isAtLeaderboard_ = true;
  board->Next.Add(this, &SuccessView::NoThanksWorldLeaderboard);
  board->RvWatch.Add(this, &SuccessView::AfterWorldLeaderboard);
  board->ShowDynamicLeaderboard();
  if (isAtLeaderboard_) board->Play();  // if the leaderboard had nothing to show, the player has already left it
}

static void HideLeaderboard() {
  if (const auto board = Expected<DynamicLeaderboardController>()) board->Hide();
}

void SuccessView::AfterWorldLeaderboard(bool rewarded) {
  LeaveLeaderboard();
  if (rewarded) {
    if (const Ref<DynamicLeaderboardController> board = Leaderboard()) board->CountLevel(mc::Score());
    ShowLeaderboard();
    return;
  }
  HideLeaderboard();
  if (const Ref<GameManager> game = Expected<GameManager>()) game->RestartGame();
}

void SuccessView::LeaveLeaderboard() {
  isAtLeaderboard_ = false;
  const Ref<DynamicLeaderboardController> board = Expected<DynamicLeaderboardController>();
  if (!board) return;
  board->Next.Remove(this, &SuccessView::NoThanksWorldLeaderboard);
  board->RvWatch.Remove(this, &SuccessView::AfterWorldLeaderboard);
}

void SuccessView::Hide() {
  StopRoutines();
  if (m_RVButton) m_RVButton->Object().SetActive(false);
  if (ScenePopupBindings::IsShowing(*this, popupId)) {
    ScenePopupBindings::Hide(*this, popupId);
    return ResetPresentation();
  }
  // The level may end while a screen is still open.
  if (newWinPanel && newWinPanel->isVisible()) LeaveNewWinPanel();
  if (isAtLeaderboard_) {
    LeaveLeaderboard();
    HideLeaderboard();
  }
  View::Hide();
}

void SuccessView::ReleasePopup(PopupCompletion completion) {
  StopRoutines();
  ResetPresentation();
  ShowNoStar(false);  // also if the player did not close the panel
  if (const auto chests = Expected<TrophiesRoadManager>()) chests->ReleaseWinPresentation();
  if (newWinPanel) newWinPanel->Next.Remove(this, &SuccessView::OnNewWinPanelNext);
  LeaveLeaderboard();
  if (const auto board = Expected<DynamicLeaderboardController>()) board->ReleaseScreen(completion);
}

}  // namespace game
