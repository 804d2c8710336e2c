#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Who this device and its player are. The phone's Google Sign-In is simulated: a tester chooses who answers.
class IdentityPage : public CustomDebugger {
 public:
  bool ReSetupScreenOnShown() const override { return true; }
  std::string GetTitle() const override { return "Identity"; }
  int GetOrderIndex() const override { return 2; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
