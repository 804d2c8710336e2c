#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// What the player has: coins, levels, scores, balls, and everything of the second mode.
class VortelMasterDebug : public CustomDebugger {
 public:
  std::string GetTitle() const override { return "VortelMasterDebug"; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
