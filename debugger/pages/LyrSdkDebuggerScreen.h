#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// Our advert network: its state, its test modes, and the behaviour of the simulated network.
class LyrSdkDebuggerScreen : public CustomDebugger {
 public:
  bool ReSetupScreenOnShown() const override { return true; }
  std::string GetTitle() const override { return "LYR Debugger"; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
