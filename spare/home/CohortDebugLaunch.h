#pragma once
#include "game/common/Game.h"

namespace game {

// Does nothing. LaunchDebugMenu was for a button with which testers chose the variant of an A/B test. The remote tuning
// now chooses the variant, see sdk::AbTest.
class CohortDebugLaunch : public Component {
 public:
  void LaunchDebugMenu() {}
};

}  // namespace game
