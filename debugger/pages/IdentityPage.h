#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Shows the ids of this device and its player. Google Sign-In is simulated: the tester chooses the account.
class IdentityPage : public CustomDebugger {
 public:
  bool ReSetupScreenOnShown() const override { return true; }
  std::string GetTitle() const override { return "Identity"; }
  int GetOrderIndex() const override { return 2; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
