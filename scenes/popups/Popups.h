#pragma once
#include "game/ui/popups/PopupCatalog.h"

namespace engine {
class Templates;
}

namespace scenes {

game::PopupCatalog Popups();  // how each popup of the game opens

// Makes their templates known, and lets them open.
void AddPopups(engine::Templates& templates);

}  // namespace scenes
