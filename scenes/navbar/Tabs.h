#pragma once
#include "game/ui/navbar/NavBarCanvasSwitcher.h"

namespace scenes {

// The tabs of a bar, side by side over the whole of `area`. Tabs.cpp lists the existing screens at its top. `everyTab`
// also adds the tabs without a screen, to look at them.
void AddTabs(engine::Rect& area, game::NavBarCanvasSwitcher::Bar& bar, bool isNewBar, bool everyTab = false);

}  // namespace scenes
