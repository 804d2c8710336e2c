#include "game/home/tabs/WayOut.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/platform/Window.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Group.h"
#include "game/home/tabs/NavBarLegacyGenericButton.h"
#include "game/parts/popups/PopupManager.h"
#include "game/run/controls/TouchToStart.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/navbarandclouds/NavBarCanvasSwitcher.h"
#include "game/run/navbarandclouds/NavBarManager.h"

namespace game {

// False while the bar still fades: the key press was meant for the screen before.
static bool IsFullyThere(const Group& bar) {
  return bar.Object().IsActiveInScene() && bar.IsInteractable() && bar.Alpha() == 1;
}

static Ref<NavBarLegacyGenericButton> MapTab(const Group& bar) {
  const auto tabs = bar.Object().FindAllBelow<NavBarLegacyGenericButton>();
  const auto isMap = [](const auto& tab) { return tab->buttonType == NavBarButtonType::Map && tab->IsAwake(); };
  const auto map = std::ranges::find_if(tabs, isMap);
  return map == tabs.end() ? nullptr : *map;
}

void WayOut::OnLateFrame() {
  if (!PopupManager::LeavesBackKey()) return;
  const Ref<NavBarManager> manager = Get<NavBarManager>();
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  if (!manager || !scenes || scenes->IsInTower() || manager->isInTransition()) return;
  const Ref<Group> bar = manager->canvasSwitcher->Active().navBarCanvas;
  if (!IsFullyThere(*bar)) return;
  const bool isInLevel = scenes->IsInLevel();
  if (isInLevel) {
    const Ref<FSMManager> phases = FSMManager::Instance();
    if (!phases || phases->CurrentPhase != GamePhase::MAIN_MENU || TouchToStart::IsLevelHidden()) return;
  }
  Input::TakeBackPress();
  const Ref<NavBarLegacyGenericButton> map = isInLevel ? MapTab(*bar) : nullptr;  // null in the first levels
  map ? map->ButtonPressed() : Window::PutAway();
}

}  // namespace game
