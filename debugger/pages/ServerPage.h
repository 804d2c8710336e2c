#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Shows the game server that this device uses, and the signed-in player.
class ServerPage : public CustomDebugger {
 public:
  bool ReSetupScreenOnShown() const override { return true; }
  std::string GetTitle() const override { return "Server"; }
  int GetOrderIndex() const override { return 2; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
