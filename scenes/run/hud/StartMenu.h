#pragma once
#include "engine/ui/Label.h"

namespace game {
class PreStartScreen;
}

namespace scenes {

// Adds the menu that is shown over a level until the first touch. Returns the label of the best score.
engine::Label& AddMainMenu(engine::Rect& screen);
void AddDragHint(engine::Rect& screen);
game::PreStartScreen& AddPreStartScreen(engine::Rect& screen);

}  // namespace scenes
