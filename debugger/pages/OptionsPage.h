#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// This build, this device, and the access to the debug screen.
class OptionsPage : public CustomDebugger {
 public:
  std::string GetTitle() const override { return "Options"; }
  int GetOrderIndex() const override { return 3; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
