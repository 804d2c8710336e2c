#pragma once
#include "game/parts/popups/PopupCatalog.h"

namespace engine {
class Templates;
}

namespace scenes {

game::PopupCatalog Popups();  // the settings of each popup in the game

// Adds the templates of all popups, and starts the popup system. Call once, before popups are opened.
void AddPopups(engine::Templates& templates);

}  // namespace scenes
