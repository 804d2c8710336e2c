/*
 * Applies the configuration once to the tabs below an object, and separately passes requests to
 * show or hide the whole bar on to its manager. Each tab is judged by its type, and the answer can
 * be yes, no or undecided.
 */
#include "game/home/tabs/NavBarButtonsManager.h"

#include <optional>

#include "engine/scene/GameObject.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/home/leaderboard/DynamicLeaderboardController.h"
#include "game/home/tabs/NavBarLegacyGenericButton.h"
#include "game/run/navbarandclouds/NavBarManager.h"

namespace game {

// Empty if the configuration does not decide about the tab.
static std::optional<bool> IsWanted(NavBarButtonType tab) {
  const KWZCasualUIConfig& menus = Config<KWZCasualUIConfig>();
  switch (tab) {
    case NavBarButtonType::League:
      return DynamicLeaderboardController::HasAppeared();
    case NavBarButtonType::Skins:
      return menus.SkinShop;
    case NavBarButtonType::Center:
      return !menus.IsSagaMapMainMenu && Config<LevelStartUIConfig>().mapButtonEnabled;
    default:
      return {};
  }
}

void NavBarButtonsManager::OnStart() {
  for (const auto& tab : Object().FindAllBelow<NavBarLegacyGenericButton>()) {
    // Tests whether there is an answer, not its value: a false must reach SetActive to hide the
    // tab, while an empty answer leaves the tab alone.
    if (const std::optional<bool> wanted = IsWanted(tab->buttonType)) tab->Object().SetActive(*wanted);
  }
}

void TurnOnNavBarButtons::TurnOnNavBar(bool on) {
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  if (bar && on) bar->ShowNavBar();
  if (bar && !on) bar->HideNavBar();
}

}  // namespace game
