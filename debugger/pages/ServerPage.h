#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// The game server that this device uses, and the player who is signed in.
class ServerPage : public CustomDebugger {
 public:
  bool ReSetupScreenOnShown() const override { return true; }
  std::string GetTitle() const override { return "Server"; }
  int GetOrderIndex() const override { return 2; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
