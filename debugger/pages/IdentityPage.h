#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Shows the ids of this device and of this installation, and tries Google Sign-In. The tester chooses the answer of the
// simulated Google.
class IdentityPage : public CustomDebugger {
 public:
  bool ReSetupScreenOnShown() const override { return true; }
  std::string GetTitle() const override { return "Identity"; }
  int GetOrderIndex() const override { return 2; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
