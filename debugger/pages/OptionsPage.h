#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Shows the build and the device. Shows or hides the debug button (DebugAccessButton), and sets the log level.
class OptionsPage : public CustomDebugger {
 public:
  std::string GetTitle() const override { return "Options"; }
  int GetOrderIndex() const override { return 3; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
