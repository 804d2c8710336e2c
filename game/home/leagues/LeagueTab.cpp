#include "game/home/leagues/LeagueTab.h"

#include <utility>

#include "engine/render/Graphics.h"
#include "engine/tween/Tween.h"
#include "game/common/config/FeatureManager.h"
#include "game/common/helpers/Expected.h"
#include "game/home/leaderboard/DynamicLeaderboardController.h"
#include "game/home/leaderboard/DynamicLeaderboardScreen.h"
#include "game/home/leagues/LeagueInfoPanel.h"
#include "game/home/leagues/LeagueLeaderboardView.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/home/races/RaceModeManager.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/navbarandclouds/NavBarManager.h"

namespace game {
void LeagueTab::OnStart() {
  if (!FeatureManager::Config().WorldLeaderboard) return SetEnabled(false);
  if (const Ref<LeaguesManager> leagues = Expected<LeaguesManager>()) {
    leagues->OnOpenLeagueTab.Add(this, &LeagueTab::OpenLeagueTab);
    leagues->OnCloseLeagueTab.Add(this, &LeagueTab::CloseLeagueTab);
    leagues->OnAutoOpenInfo.Add(this, &LeagueTab::AutoOpenInfo);
  }
  if (const auto board = Expected<DynamicLeaderboardController>()) {
    board->OnHighlightArrow.Add(this, &LeagueTab::HighlightArrow);
  }
}

void LeagueTab::HighlightArrow() {
  const Ref<DynamicLeaderboardController> board = DynamicLeaderboardController::Instance();
  const auto screen = board ? board->leaguesDynamicLeaderboardScreen : nullptr;
  if (screen) screen->HighlightLeague();
}

bool LeagueTab::IsPlaced() const { return infoTab && !ScenePopupBindings::Knows(*this, popup); }

void LeagueTab::ShowInfo(const std::function<void(LeagueInfoPanel&)>& fill) {
  const auto opened = [fill](LeagueInfoPanel& info) {
    Graphics::Dissolve(0.2f);
    fill(info);
  };
  if (IsPlaced()) {
    NavBarManager::BlockNavBarVisibility(this);  // hides the bar, as a popup would do
    infoTab->Object().SetActive(true);
    return opened(*infoTab);
  }
  const char* const board = DynamicLeaderboardController::popup;
  const char* const parent = ScenePopupBindings::IsShowing(*this, board) ? board : GamePopupRequests::WinFlow;
  ScenePopupBindings::Show<LeagueInfoPanel>(*this, popup, opened, {}, parent);
  const auto request = ScenePopupBindings::HandleFor(*this, popup);
  if (!request) return ReleaseInfo();
  request->Completed.Add(this, [this](PopupHandle&) { ReleaseInfo(); });  // raised also if the popup was never shown
}

void LeagueTab::OpenLeagueTab() {
  ShowInfo([](LeagueInfoPanel& info) {
    if (const Ref<LeaguesManager> leagues = Expected<LeaguesManager>()) info.Show(*leagues);
    if (const Ref<NavBarManager> bar = Expected<NavBarManager>()) bar->SetFocusOn(NavBarButtonType::League, true);
  });
  const bool opens = IsPlaced() || ScenePopupBindings::HandleFor(*this, popup);
  const Ref<RaceModeManager> race = RaceModeManager::Instance();
  if (!opens || !race || !race->GetPopupStatus()) return;
  wasRacePopupOpen_ = true;
  race->HidePopup(false);  // makes room, also for the navigation bar
  if (const Ref<NavBarManager> bar = Expected<NavBarManager>()) bar->ShowNavBar();
}

static void GoOn() {
  if (const Ref<LeaguesManager> leagues = Expected<LeaguesManager>()) leagues->GoOn();
}

void LeagueTab::CloseLeagueTab() {
  const bool wasNext = std::exchange(isAfterPromotion_, false);
  if (infoTab && infoTab->Object().IsActiveInScene()) {
    Graphics::Dissolve(0.2f);
    if (IsPlaced()) {
      infoTab->Object().SetActive(false);
      ReleaseInfo();
    }
  }
  NavBarManager::UnblockNavBarVisibility(this, true);
  ScenePopupBindings::Hide(*this, popup);  // also if the popup is still queued
  if (wasNext) GoOn();
}

void LeagueTab::AutoOpenInfo() {
  isAfterPromotion_ = true;
  ShowInfo([this](LeagueInfoPanel& info) {
    if (const Ref<LeaguesManager> leagues = Expected<LeaguesManager>()) info.ShowRankUp(*leagues);
    leaving_ = CallAfter(this, Seconds(2.5), [this] { IsPlaced() ? CloseLeagueTab() : GoOn(); });
  });
  if (!IsPlaced()) ScenePopupBindings::WhenItFails(*this, popup, GoOn);
}

void LeagueTab::ReleaseInfo() {
  leaving_.Stop();
  if (const Ref<NavBarManager> bar = Expected<NavBarManager>()) bar->GiveFocusBack();
  isAfterPromotion_ = false;
  const Ref<RaceModeManager> race = RaceModeManager::Instance();
  if (std::exchange(wasRacePopupOpen_, false) && race) race->CheckForPopup();
}

}  // namespace game
