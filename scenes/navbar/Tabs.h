#pragma once
#include "game/ui/navbar/NavBarCanvasSwitcher.h"

namespace scenes {

// The tabs of a bar, side by side over the whole of `area`. What screens exist is said at the top of Tabs.cpp;
// `everyTab` has also the others, to look at them.
void AddTabs(engine::Rect& area, game::NavBarCanvasSwitcher::Bar& bar, bool isNewBar, bool everyTab = false);

}  // namespace scenes
