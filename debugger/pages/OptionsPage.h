#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// This build, this device, and who may see the debug screen on it.
class OptionsPage : public CustomDebugger {
 public:
  std::string GetTitle() const override { return "Options"; }
  int GetOrderIndex() const override { return 3; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
