#pragma once
#include "debugger/CustomDebugger.h"

namespace debugger {

// The partner of our advert network that reports the phone's surroundings: its state, its settings and its latest
// report.
class LyrAmbitDebuggerScreen : public CustomDebugger {
 public:
  bool ReSetupScreenOnShown() const override { return true; }
  std::string GetTitle() const override { return "Ambit Debugger"; }
  void SetupScreen(Screen& screen) override;
};

}  // namespace debugger
