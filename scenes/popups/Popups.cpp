#include "scenes/popups/Popups.h"

#include "game/ui/PopupBootstrap.h"
#include "scenes/popups/SettingsPopup.h"
#include "scenes/popups/WinPopup.h"

namespace scenes {
using namespace game;

PopupCatalog Popups() {
  PopupCatalog catalog;
  catalog.popups = {
      {.id = "settings", .resourcesPath = "Settings popup"},
      {.id = "win-flow", .resourcesPath = "Win popup"},
  };
  return catalog;
}

void AddPopups(Templates& templates) {
  AddSettingsPopup(templates);
  AddWinPopup(templates);
  PopupBootstrap::Initialize(Popups());
}

}  // namespace scenes
