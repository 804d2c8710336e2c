#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Which game server this device talks to, and who is signed in.
class ServerPage : public CustomDebugger {
 public:
  bool ReSetupScreenOnShown() const override { return true; }
  std::string GetTitle() const override { return "Server"; }
  int GetOrderIndex() const override { return 2; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
