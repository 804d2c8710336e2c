#pragma once
#include "game/common/Game.h"

namespace game {

// Handles the back key when nothing is left to close. Leads from a level that has not begun to the map, like the tab of
// the navigation bar. On the map, and in the first levels, which have no such tab, puts the game into the background.
// Never ends a run. Place it beside the NavBarManager.
class WayOut : public Component {
  void OnLateFrame() override;  // runs after all other handlers of the key
};

}  // namespace game
