#pragma once
#include "game/Game.h"

namespace game {

// Older scenes have a button for a menu of cohorts. There is none: testers choose them on the debug screen.
class CohortDebugLaunch : public Component {
 public:
  void LaunchDebugMenu() {}
};

}  // namespace game
