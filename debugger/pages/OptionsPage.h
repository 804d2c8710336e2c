#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Shows the build and the device. Switches the debug button on or off, and sets the log level.
class OptionsPage : public CustomDebugger {
 public:
  std::string GetTitle() const override { return "Options"; }
  int GetOrderIndex() const override { return 3; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
