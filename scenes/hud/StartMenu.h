#pragma once
#include "engine/ui/Label.h"

namespace game {
class PreStartScreen;
}

namespace scenes {

// Over a level that waits for the first touch. Gives the label of the best score, whose place others take in the run.
engine::Label& AddMainMenu(engine::Rect& screen);
void AddDragHint(engine::Rect& screen);
game::PreStartScreen& AddPreStartScreen(engine::Rect& screen);

}  // namespace scenes
