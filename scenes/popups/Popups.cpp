#include "scenes/popups/Popups.h"

#include "game/ui/PopupBootstrap.h"
#include "scenes/popups/SettingsPopup.h"

namespace scenes {
using namespace game;

PopupCatalog Popups() {
  PopupCatalog catalog;
  catalog.popups = {
      {.id = "settings", .resourcesPath = "Settings popup"},
  };
  return catalog;
}

void AddPopups(Templates& templates) {
  AddSettingsPopup(templates);
  PopupBootstrap::Initialize(Popups());
}

}  // namespace scenes
