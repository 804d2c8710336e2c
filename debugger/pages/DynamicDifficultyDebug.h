#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// How the dynamic difficulty sees the player, what it did to the last level, and how it is tuned.
class DynamicDifficultyDebug : public CustomDebugger {
 public:
  static void Hook();  // once, at the start of the game: the difficulty that a tester has chosen counts from then on

  bool ReSetupScreenOnShown() const override { return true; }
  std::string GetTitle() const override { return "Dynamic Difficulty"; }
  int GetOrderIndex() const override { return 1; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
