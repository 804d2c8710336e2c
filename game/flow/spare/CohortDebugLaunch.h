#pragma once
#include "game/Game.h"

namespace game {

// Does nothing. Older scenes have a button that calls it, to choose the player's variant of a running test. The remote
// tuning now chooses the variant, see sdk::AbTest.
class CohortDebugLaunch : public Component {
 public:
  void LaunchDebugMenu() {}
};

}  // namespace game
