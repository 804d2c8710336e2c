#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Shows the game server that this device uses, the signed-in player and the latest calls. The tester can choose another
// server for the next start, and restart the game, also as a new player.
class ServerPage : public CustomDebugger {
 public:
  bool ReSetupScreenOnShown() const override { return true; }
  std::string GetTitle() const override { return "Server"; }
  int GetOrderIndex() const override { return 2; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
