#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Missions, and bonus and boss levels: any of them, whatever the player has reached. They begin in place of the level
// that is open.
class MissionsPage : public CustomDebugger {
 public:
  std::string GetTitle() const override { return "Missions"; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
