#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// The player's coins, levels, scores and balls, and everything of the second mode.
class VortelMasterDebug : public CustomDebugger {
 public:
  std::string GetTitle() const override { return "VortelMasterDebug"; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
