#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// The player's dynamic difficulty, its effect on the last level, and its tuning.
class DynamicDifficultyDebug : public CustomDebugger {
 public:
  static void Hook();  // call it once, at the start of the game; applies the difficulty that a tester has chosen

  bool ReSetupScreenOnShown() const override { return true; }
  std::string GetTitle() const override { return "Dynamic Difficulty"; }
  int GetOrderIndex() const override { return 1; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
