#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Starts any mission, bonus level or boss level in place of the open level. Does nothing if no level is open. Missions
// start only for players who have unlocked the missions tab.
class MissionsPage : public CustomDebugger {
 public:
  std::string GetTitle() const override { return "Missions"; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
