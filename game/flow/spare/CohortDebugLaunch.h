#pragma once
#include "game/Game.h"

namespace game {

// Does nothing: older scenes have a button for a menu of cohorts. Testers choose cohorts on the debug screen.
class CohortDebugLaunch : public Component {
 public:
  void LaunchDebugMenu() {}
};

}  // namespace game
