#pragma once
#include "game/Game.h"

namespace game {

// Where the back key leads when there is nothing left that it could close: from a level that has not begun to the map,
// as the tab of the navigation bar does, and from the map out of the game, which then waits in the background. It never
// ends a run. Lies beside the NavBarManager.
class WayOut : public Component {
  void OnLateFrame() override;  // everybody else has had the key before
};

}  // namespace game
