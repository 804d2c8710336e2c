#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Starts any mission, bonus level or boss level, independent of the player's progress. Replaces the open level.
class MissionsPage : public CustomDebugger {
 public:
  std::string GetTitle() const override { return "Missions"; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
