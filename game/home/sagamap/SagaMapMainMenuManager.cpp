/*
 * Shows or hides the map's menu at the start, as the configuration says, and passes button presses
 * on to the navigation bar, the leaderboard and the privacy settings.
 */
#include "game/home/sagamap/SagaMapMainMenuManager.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/run/hud/PlatformLeaderboard.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

void SagaMapMainMenuManager::OnStart() {
  if (PlayLevelButton) PlayLevelButton->Clicked.Add(this, &SagaMapMainMenuManager::SetMapButtonUnfocus);
  const bool isMenu = Config<KWZCasualUIConfig>().IsSagaMapMainMenu;
  if (MainMenuObject) MainMenuObject->SetActive(isMenu);
  // Comes last, as it may switch off the very object that holds this component.
  Object().SetActive(isMenu);
}

void SagaMapMainMenuManager::SetMapButtonUnfocus() {
  if (const Ref<NavBarManager> bar = Expected<NavBarManager>()) bar->SetAllButtonUnfocus();
}
void SagaMapMainMenuManager::OnShowGameCenterClick() { PlatformLeaderboard::Show(); }
void SagaMapMainMenuManager::OnShowGDPRClick() { sdk::MorvikTevla::ShowGDPRSettings(); }

}  // namespace game
