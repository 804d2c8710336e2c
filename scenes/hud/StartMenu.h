#pragma once
#include "engine/ui/Label.h"

namespace game {
class PreStartScreen;
}

namespace scenes {

// Shown over a level that waits for the first touch. Returns the label of the best score; other texts use its place
// during the run.
engine::Label& AddMainMenu(engine::Rect& screen);
void AddDragHint(engine::Rect& screen);
game::PreStartScreen& AddPreStartScreen(engine::Rect& screen);

}  // namespace scenes
