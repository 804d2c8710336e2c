/*
 * Opens and closes the page with all leagues when LeaguesManager raises its events, and passes the
 * leaderboard's request for arrows on to the league shown there. Where the page comes as a popup,
 * opening takes two passes: HasInfo asks for the popup, and its callback runs the same method
 * again to fill the page.
 */
#include "game/meta/rewards/leagues/LeagueTab.h"

#include "engine/render/Graphics.h"
#include "engine/tween/Tween.h"
#include "game/meta/rewards/leagues/DynamicLeaderboardController.h"
#include "game/meta/rewards/leagues/DynamicLeaderboardScreen.h"
#include "game/meta/rewards/leagues/LeagueInfoPanel.h"
#include "game/meta/rewards/leagues/LeagueLeaderboardView.h"
#include "game/meta/rewards/leagues/LeaguesManager.h"
#include "game/ui/navbar/NavBarManager.h"
#include "game/ui/popups/ScenePopupBindings.h"

namespace game {
static constexpr const char* popup = "league-info";

void LeagueTab::OnStart() {
  // The manager must exist by now. The leaderboard may be missing, and then no arrows are
  // requested.
  const Ref<LeaguesManager> leagues = LeaguesManager::Instance();
  leagues->OnOpenLeagueTab.Add(this, &LeagueTab::OpenLeagueTab);
  leagues->OnCloseLeagueTab.Add(this, &LeagueTab::CloseLeagueTab);
  leagues->OnAutoOpenInfo.Add(this, &LeagueTab::AutoOpenInfo);
  if (const auto board = DynamicLeaderboardController::Instance()) {
    board->OnHighlightArrow.Add(this, &LeagueTab::HighlightArrow);
  }
}

void LeagueTab::HighlightArrow() {
  const Ref<DynamicLeaderboardController> board = DynamicLeaderboardController::Instance();
  const auto screen = board ? board->leaguesDynamicLeaderboardScreen : nullptr;
  if (screen && screen->league) screen->league->HighlightArrowsAnim();
}

bool LeagueTab::HasInfo(const std::function<void()>& again) {
  const auto released = [this](PopupCompletion) { ReleaseInfo(); };
  const char* const board = DynamicLeaderboardController::popup;
  const char* const parent = ScenePopupBindings::IsShowing(*this, board) ? board : "win-flow";
  // When Show returns true, filling is left to `again`, which repeats the calling method. The page
  // is filled at once only when Show returns false and infoTab is set.
  if (ScenePopupBindings::Show(*this, popup, again, released, parent) || !infoTab) return false;
  Graphics::Dissolve(0.2f);
  return true;
}

void LeagueTab::OpenLeagueTab() {
  if (HasInfo([this] { OpenLeagueTab(); })) infoTab->Show(*LeaguesManager::Instance());
}
void LeagueTab::CloseLeagueTab() {
  if (!infoTab) return;
  Graphics::Dissolve(0.2f);
  ScenePopupBindings::Hide(*this, popup);
}

void LeagueTab::AutoOpenInfo() {
  if (!HasInfo([this] { AutoOpenInfo(); })) return;
  infoTab->ShowRankUp(*LeaguesManager::Instance());
  // The panel's climb needs one second for the marks and another for the hops, which leaves half a
  // second to look before the game goes on.
  CallAfter(infoTab, Seconds(2.5), [] { DynamicLeaderboardController::Instance()->OnNextClicked(); });
}

void LeagueTab::ReleaseInfo() {
  CallAfter(this, RealSeconds(0), [] {  // when the bar is there again
    if (const Ref<NavBarManager> bar = NavBarManager::Instance()) bar->SetFocusOn(NavBarButtonType::Play, true);
  });
}

}  // namespace game
